#include "game/core/settings/DifficultySettings.h"
#include "game/core/levels/Mission.h"

float DifficultySettings::GetPlayerDoDamageForLevel(LevelLoaderData::Levels inLevel)
{
	const Mission *const mission = Mission::Find(inLevel);
	return mission != nullptr? mission->m_Damage : 1;
}
