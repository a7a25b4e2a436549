#pragma once
#include "game/world/InteractiveObject.h"

/// Fills the ammunition of the player's big weapon, small weapon and explosive. It is used up even when nothing is missing
class InteractiveRefillAmmo : public InteractiveObject
{
	bool				OnUse() override;
};
