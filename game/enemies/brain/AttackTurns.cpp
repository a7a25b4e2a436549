#include "game/enemies/brain/AttackTurns.h"
#include "game/core/settings/DifficultyManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

COMPONENT(AttackTurns);

static constexpr float cCrowdRadius = 3.5f;									// Metres. A zombie that is nearer to the player counts as part of the crowd
static constexpr double cCrowdMemory = 1;									// Seconds for which a zombie near the player is remembered

bool AttackTurns::IsFree(SceneObject &inZombie)
{
	const bool isInForce = s_Current && PlayerStatus::m_Player && DifficultyManager::DifficultySettings() <= DifficultyDefs::Difficulty::Medium;
	if (!isInForce) return true;

	AttackTurns &turns = *s_Current;
	const bool isLastStriker = turns.m_LastStriker == &inZombie;
	const bool isNear = GetDistance(inZombie.GetPosition(), PlayerStatus::m_Player->GetObject().GetPosition()) < cCrowdRadius;
	if (isNear && !isLastStriker)
	{
		turns.m_Other = &inZombie;
		turns.m_OtherIsNearUntil = Clock::Now() + cCrowdMemory;
	}
	const bool isAlone = isLastStriker && (turns.m_Other == &inZombie || Clock::Now() >= turns.m_OtherIsNearUntil);
	return isAlone || Clock::Now() >= turns.m_NextBlow;
}

void AttackTurns::Take(SceneObject &inZombie)
{
	if (!s_Current || !PlayerStatus::m_Player) return;
	const float health = PlayerStatus::m_Player->GetHP() / PlayerStatus::m_Player->GetMaxHP();
	s_Current->m_LastStriker = &inZombie;
	s_Current->m_NextBlow = Clock::Now() + Lerp(s_Current->m_LongestPause, s_Current->m_Pause, health);
}
