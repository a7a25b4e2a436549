#include "game/enemies/brain/AttackTurns.h"
#include "game/core/settings/DifficultyManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

COMPONENT(AttackTurns);

bool AttackTurns::IsFree()
{
	const bool isInForce = s_Current && DifficultyManager::DifficultySettings() <= DifficultyDefs::Difficulty::Medium;
	return !isInForce || Clock::Now() >= s_Current->m_NextBlow;
}

void AttackTurns::Take()
{
	if (!s_Current || !PlayerStatus::m_Player) return;
	const float health = PlayerStatus::m_Player->GetHP() / PlayerStatus::m_Player->GetMaxHP();
	s_Current->m_NextBlow = Clock::Now() + Lerp(s_Current->m_LongestPause, s_Current->m_Pause, health);
}
