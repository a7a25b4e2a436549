// Not written yet: what has an empty body does nothing
#include "game/weapons/GrenadeBulletBase.h"

COMPONENT(FragGrenadeBullet);
COMPONENT(ElectricGrenadeBullet);

void GrenadeBulletBase::Explode() { }
void GrenadeBulletBase::OnCreated() { fp_Bullet::OnCreated(); }
void GrenadeBulletBase::OnEnabled() { fp_Bullet::OnEnabled(); }
void GrenadeBulletBase::OnDisabled() { fp_Bullet::OnDisabled(); }
void GrenadeBulletBase::OnTouched(const Contact &) { }
void GrenadeBulletBase::OnTouching(const Contact &) { }
Task GrenadeBulletBase::HandleBulletMovement(float, float) { co_return; }
bool GrenadeBulletBase::DoCollisionCheck(const SceneObject &) { return true; }
void ElectricGrenadeBullet::OnEnabled() { GrenadeBulletBase::OnEnabled(); }
bool ElectricGrenadeBullet::DoCollisionCheck(const SceneObject &) { return false; }
