// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/menus/CornerHitSprites.h"
#include "engine/core/World.h"

COMPONENT(CornerHitSprites);
COMPONENT(BloodSprites);

void CornerHitSprites::OnCreated() { }
void CornerHitSprites::OnEnabled() { }
void CornerHitSprites::OnDisabled() { }

void BloodSprites::OnCreated() { }
void BloodSprites::OnEnabled() { }
void BloodSprites::OnDisabled() { }
