// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/ChargedGunShooter.h"

COMPONENT(MiniGunShooter, .m_Priority = -4);
COMPONENT(RariraShooter, .m_Priority = -4);

bool ChargedGunShooter::Fire(fp_FPSPlayer &, bool &outNeedReload) { return outNeedReload = false; }
void ChargedGunShooter::OnUnwieldStarted() { ActingShooter::OnUnwieldStarted(); }
void ChargedGunShooter::OnCreated() { ActingShooter::OnCreated(); }
void ChargedGunShooter::OnEnabled() { ActingShooter::OnEnabled(); }
void ChargedGunShooter::OnDisabled() { ActingShooter::OnDisabled(); }
Task ChargedGunShooter::Act() { co_return; }
void MiniGunShooter::RotateBy(float) { }
