#pragma once
#include "game/core/levels/LevelLoaderData.h"

/// Gold bars for daily missions
class Rewards
{
public:
	static int			GetGoldBarReward(LevelLoaderData::Levels inLevel);
	static bool			GiveGoldBarReward(LevelLoaderData::Levels inLevel);
};
