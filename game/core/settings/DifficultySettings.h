#pragma once
#include "game/core/levels/LevelLoaderData.h"

/// The later story levels are harder: the player deals less damage there
class DifficultySettings
{
public:
	static float		GetPlayerDoDamageForLevel(LevelLoaderData::Levels inLevel);
};
