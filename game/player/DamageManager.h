#pragma once
#include "engine/core/Field.h"
#include "game/core/settings/DifficultyDefs.h"

/// How much damage the player deals and takes
class DamageManager
{
public:
	STATIC_FIELD(float, PlayerDoDamageMultiplier, 1);
	STATIC_FIELD(float, PlayerTakeDamageFromDeadMultiplier, 1);						///< The player takes less damage with each death in a level
	STATIC_FIELD(float, PlayerTakeDamageFromAugmentationMultiplier, 1);
	STATIC_FIELD(int, m_ForcedNewGamePlus, -1);								///< The game cycle for which the multipliers were computed; -1: that of the slot

	static float		PlayerTakeDamageMultiplier()
	{
		return PlayerTakeDamageFromDeadMultiplier * PlayerTakeDamageFromAugmentationMultiplier * DifficultyDefs::CurrentPlayerIncommingDamageMul();
	}
};
