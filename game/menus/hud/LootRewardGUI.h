#pragma once
#include "engine/core/Event.h"

/// The lines at the HUD's edge that tell what the player got
class LootRewardGUI
{
public:
	static inline Event<void (const std::string &)> OnReward;

	static void			ShowReward(const std::string &inText)						{ OnReward.Raise(inText); }
};
