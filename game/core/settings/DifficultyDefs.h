#pragma once
#include "engine/core/Field.h"

/// The multipliers of the chosen difficulty. All are 1 until a difficulty is set
class DifficultyDefs
{
public:
	CLASS_ENUM(Difficulty, Easy, Medium, Hard, Hell);

	STATIC_FIELD(float, m_CurrentPlayerIncommingDamageMul, 1);
	STATIC_FIELD(float, m_CurrentmEnemiesHPMul, 1);									///< Divides the damage that the player deals
	STATIC_FIELD(float, m_CurrentMoneyMul, 1);
	STATIC_FIELD(float, m_CurrentGoldMul, 1);
	STATIC_FIELD(float, m_CurrentLootMul, 1);

	static float		CurrentPlayerIncommingDamageMul()							{ return m_CurrentPlayerIncommingDamageMul; }
	static float		CurrentmEnemiesHPMul()										{ return m_CurrentmEnemiesHPMul; }
	static float		CurrentMoneyMul()											{ return m_CurrentMoneyMul; }
	static float		CurrentGoldMul()											{ return m_CurrentGoldMul; }
	static float		CurrentLootMul()											{ return m_CurrentLootMul; }

	static void			SetDifficulty(float inDamageTaken, float inEnemyHealth, float inCredits, float inGoldBars, float inLoot);
};
