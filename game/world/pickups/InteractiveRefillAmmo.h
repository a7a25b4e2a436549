#pragma once
#include "game/world/InteractiveObject.h"

/// Fills the ammunition of all weapons that the player carries. It is used up even when nothing is missing
class InteractiveRefillAmmo : public InteractiveObject
{
	bool				OnUse() override;
};
