// Not written yet: what has an empty body does nothing
#include "game/weapons/ChainSawBullet.h"

COMPONENT(ChainSawBullet);

void ChainSawBullet::OnCreated() { fp_Bullet::OnCreated(); }
void ChainSawBullet::HandleHit(const Vec3 &inDirection, const RayHit &inHit) { fp_Bullet::HandleHit(inDirection, inHit); }
