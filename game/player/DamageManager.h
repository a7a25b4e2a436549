#pragma once
#include "engine/core/Field.h"
#include "game/core/settings/DifficultyDefs.h"
#include <algorithm>
#include <cmath>

/// How much damage the player deals and takes
class DamageManager
{
public:
	STATIC_FIELD(float, PlayerDoDamageMultiplier, 1);
	STATIC_FIELD(float, PlayerTakeDamageFromDeadMultiplier, 1);						///< The player takes less damage with each death in a level
	STATIC_FIELD(float, PlayerTakeDamageFromAugmentationMultiplier, 1);
	STATIC_FIELD(int, m_ForcedNewGamePlus, -1);								///< The game cycle for which the multipliers were computed; -1: that of the slot

	/// How far explosions make up for tougher enemies, from 0 to 1. Guns are improved in the armory, grenades and mines aren't
	STATIC_FIELD(float, m_BlastsKeepUp);

	static float		GetBlastMultiplier()								{ return std::max(1.0f, std::pow(PlayerDoDamageMultiplier, -m_BlastsKeepUp)); }
	static float		PlayerTakeDamageMultiplier()
	{
		return PlayerTakeDamageFromDeadMultiplier * PlayerTakeDamageFromAugmentationMultiplier * DifficultyDefs::CurrentPlayerIncommingDamageMul();
	}
};
