// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/BowShooter.h"

COMPONENT(BowShooter, .m_Priority = -4);

void BowShooter::OnEnabled() { ArcheryShooter::OnEnabled(); }
void BowShooter::OnDisabled() { ArcheryShooter::OnDisabled(); }
void BowShooter::OnBulletPrepared(fp_Bullet &) { }
Task BowShooter::Act() { co_return; }
