// Not written yet: what has an empty body does nothing
#include "game/weapons/CrossbowBolt.h"

COMPONENT(CrossbowBolt);

void CrossbowBolt::OnEnabled() { StickingMissile::OnEnabled(); }

Task CrossbowBolt::EndStuck()
{
	co_await WaitStuck(1);
	TryDestroy();
}
