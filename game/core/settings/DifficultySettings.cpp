#include "game/core/settings/DifficultySettings.h"

float DifficultySettings::GetPlayerDoDamageForLevel(LevelLoaderData::Levels inLevel)
{
	using enum LevelLoaderData::Levels;
	switch (inLevel)
	{
	case Awakening03:								return 0.9f;
	case Awakening04:								return 0.85f;
	case ZeroLabs00: case ZeroLabs01: case ZeroLabs02: return 0.8f;
	case ZeroLabs03: case DiveduZered00:			return 0.7f;
	case DiveduZered01: case DiveduZered02:			return 0.6f;
	default:										return 1;
	}
}
