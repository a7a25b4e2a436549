// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/TripMineShooter.h"

COMPONENT(TripMineShooter, .m_Priority = -4);

bool TripMineShooter::Fire(fp_FPSPlayer &, bool &outNeedReload) { return outNeedReload = false; }
void TripMineShooter::OnDisabled() { ExplosiveShooter::OnDisabled(); }
void TripMineShooter::FireProjectile(bool) { }
Task TripMineShooter::Act() { co_return; }
Task TripMineShooter::SwitchBack() { co_return; }
void TripMineShooter::EnableControl(bool) { }
