// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/fp_Bullet.h"
#include "engine/core/World.h"

COMPONENT(fp_Bullet);

void fp_Bullet::OnCreated() { }
void fp_Bullet::OnEnabled() { }
void fp_Bullet::OnDisabled() { }
Task fp_Bullet::OnVisualEnabled() { co_return; }
Task fp_Bullet::HandleBulletMovement(float, float) { co_return; }
void fp_Bullet::HandleHit(const Vec3 &, const RayHit &) { }
void fp_Bullet::HandleDestroyAfterHit() { }
void fp_Bullet::TryDestroy() { }
void fp_Bullet::StartTrail() { }
Task fp_Bullet::StartTrailDelayed() { co_return; }
Task fp_Bullet::TurnOffLight() { co_return; }
void fp_Bullet::StopTrail() { }
void fp_Bullet::Push(const Vec3 &, const RayHit &) const { }
void fp_Bullet::Sound(const RayHit &) const { }
