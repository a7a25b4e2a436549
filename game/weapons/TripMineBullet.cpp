// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/TripMineBullet.h"

COMPONENT(TripMineBullet);

void TripMineBullet::Explode() { }
void TripMineBullet::OnCreated() { fp_Bullet::OnCreated(); }
void TripMineBullet::OnEnabled() { fp_Bullet::OnEnabled(); }
void TripMineBullet::OnDisabled() { fp_Bullet::OnDisabled(); }
Task TripMineBullet::HandleBulletMovement(float, float) { co_return; }
bool TripMineBullet::OnDestruction(Destruction &, float, Destruction::DamageType) { return false; }
void TripMineBullet::DamageTripMinesAround(float) { }
