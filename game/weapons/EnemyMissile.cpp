// Not written yet: what has an empty body does nothing
#include "game/weapons/EnemyMissile.h"

COMPONENT(SpitMissile);
COMPONENT(HomingMissile);
COMPONENT(RuzudoMissileBig);

Task EnemyMissile::FindPlayer() { co_return; }
void EnemyMissile::DamageHit(const RayHit &) { }
void EnemyMissile::End(SceneObject *, double) { }
Vec3 SpitMissile::BallisticVel(const Vec3 &) const { return { }; }
void SpitMissile::OnFirstRun() { }
void HomingMissile::OnFirstRun() { }
void RuzudoMissileBig::Stop() { }
void RuzudoMissileBig::OnFirstRun() { }
