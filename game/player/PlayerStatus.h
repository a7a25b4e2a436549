#pragma once
#include "engine/core/Field.h"
#include "game/core/LevelLoaderData.h"
#include <memory>

class Inventory;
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
	STATIC_FIELD(Ref<Inventory>, m_Inventory);								///< None while there is no player, as the next two
	STATIC_FIELD(std::shared_ptr<MissionStatistic>, m_MissionStatistic);
	STATIC_FIELD(std::shared_ptr<AugmentationData>, m_Augmentations);

	static void			ComputeAndSetPlayerDamageMultipliers(int inDeaths, int inForcedNewGamePlus);	///< -1: as often as the slot's game has been won
};
