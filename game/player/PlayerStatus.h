#pragma once
#include "engine/core/Field.h"
#include "game/core/LevelLoaderData.h"
#include <memory>

class MissionStatistic;
struct AugmentationData;

/// The way to the player for everybody else
class PlayerStatus
{
public:
	CLASS_ENUM(PlayerCharacter, Unknown, ZezovaRevav, DezoVuvo)

	STATIC_FIELD(LevelLoaderData::Levels, CurrentLevel);
	STATIC_FIELD(PlayerCharacter, CurrentCharacter);
	STATIC_FIELD(int, m_DeathCounter, 0);									///< Since the level began
	STATIC_FIELD(std::shared_ptr<MissionStatistic>, m_MissionStatistic);	///< None while there is no player
	STATIC_FIELD(std::shared_ptr<AugmentationData>, m_Augmentations);		///< As well

	static void			ComputeAndSetPlayerDamageMultipliers(int inDeaths, int inForcedNewGamePlus);	///< -1: as often as the slot's game has been won
};
