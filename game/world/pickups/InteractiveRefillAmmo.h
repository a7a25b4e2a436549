#pragma once
#include "game/world/InteractiveObject.h"

/// Fills all that the player carries. It is taken even when nothing is missing
class InteractiveRefillAmmo : public InteractiveObject
{
	bool				OnUse() override;
};
