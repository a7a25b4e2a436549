#pragma once
#include "game/core/levels/LevelLoaderData.h"

/// A factor for the damage that the player deals in a level. It is below 1 in most later missions of the story, which makes these missions harder
class DifficultySettings
{
public:
	static float		GetPlayerDoDamageForLevel(LevelLoaderData::Levels inLevel);
};
