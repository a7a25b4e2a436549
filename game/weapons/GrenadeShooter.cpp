// Not written yet: what has an empty body does nothing
#include "game/weapons/GrenadeShooter.h"

COMPONENT(GrenadeShooter, .m_Priority = -4);

bool GrenadeShooter::Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) { return ExplosiveShooter::Fire(inOwner, outNeedReload); }
void GrenadeShooter::FireProjectile(bool) { }
Task GrenadeShooter::Act() { co_return; }
Task GrenadeShooter::SwitchBack() { co_return; }
