#pragma once
#include "engine/core/Field.h"
#include "game/core/settings/DifficultyDefs.h"

/// How much damage the player deals and takes
class DamageManager
{
public:
	STATIC_FIELD(float, PlayerDoDamageMultiplier, 1);
	STATIC_FIELD(float, PlayerTakeDamageFromDeadMultiplier, 1);						///< Each death in a level makes him tougher
	STATIC_FIELD(float, PlayerTakeDamageFromAugmentationMultiplier, 1);
	STATIC_FIELD(int, m_ForcedNewGamePlus, -1);										///< The cycle that these were made for; -1: the slot's

	static float		PlayerTakeDamageMultiplier()								{ return PlayerTakeDamageFromDeadMultiplier * PlayerTakeDamageFromAugmentationMultiplier * DifficultyDefs::CurrentPlayerIncommingDamageMul(); }
};
