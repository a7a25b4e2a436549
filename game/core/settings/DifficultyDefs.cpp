#include "game/core/settings/DifficultyDefs.h"

void DifficultyDefs::SetDifficulty(float inDamageTaken, float inEnemyHealth, float inCredits, float inGoldBars, float inLoot)
{
	m_CurrentPlayerIncommingDamageMul = inDamageTaken;
	m_CurrentmEnemiesHPMul = inEnemyHealth;
	m_CurrentMoneyMul = inCredits;
	m_CurrentGoldMul = inGoldBars;
	m_CurrentLootMul = inLoot;
}
