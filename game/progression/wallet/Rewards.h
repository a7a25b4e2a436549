#pragma once
#include "game/core/levels/LevelLoaderData.h"

/// The gold bars that daily missions pay
class Rewards
{
public:
	static int			GetGoldBarReward(LevelLoaderData::Levels inLevel);
	static bool			GiveGoldBarReward(LevelLoaderData::Levels inLevel);
};
