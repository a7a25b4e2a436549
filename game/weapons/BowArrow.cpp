// Not written yet: what has an empty body does nothing
#include "game/weapons/BowArrow.h"

COMPONENT(BowArrow);
COMPONENT(BowArrowElectric);

void BowArrow::OnEnabled() { StickingMissile::OnEnabled(); }
void BowArrow::HandleHit(const Vec3 &inDirection, const RayHit &inHit) { StickingMissile::HandleHit(inDirection, inHit); }

Task BowArrow::EndStuck()
{
	co_await WaitStuck(m_DisposeAfter);
	TryDestroy();
}

void BowArrowElectric::OnEnabled() { BowArrow::OnEnabled(); }
void BowArrowElectric::OnDisabled() { BowArrow::OnDisabled(); }
void BowArrowElectric::HandleHit(const Vec3 &inDirection, const RayHit &inHit) { BowArrow::HandleHit(inDirection, inHit); }
