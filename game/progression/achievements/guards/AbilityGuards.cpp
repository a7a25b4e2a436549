#include "game/progression/achievements/guards/AbilityGuards.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/player/BulletTime.h"
#include "game/weapons/damage/BattleManager.h"

COMPONENT(AG_SpecialAbility_NoUse);

void AG_SpecialAbility_NoUse::OnFirstRun()
{
	SetIsFulfiled(true);
	BulletTime::OnAbilityUsed.Add(this, [this]()
	{
		if (!BulletTime::IsForced()) SetIsFulfiled(false);					// Slow motion that a brute or the mission starts doesn't count
	});
}

void AG_SpecialAbilityKillGuard::OnFirstRun()
{
	BulletTime::OnAbilityUsed.Add(this, &AG_SpecialAbilityKillGuard::OnAbilityUsed);
	BulletTime::OnAbilityFinished.Add(this, [this]() { m_IsAbilityRunning = false; });
	BattleManager::OnDeath.Add(this, [this](int, IBrain &)
	{
		if (m_IsAbilityRunning && m_Streak.AddKill(GetStatistic().m_Shooting.HeadShots)) SetIsFulfiled(true);
	});
}

void AG_SpecialAbilityKillGuard::OnAbilityUsed()
{
	m_IsAbilityRunning = true;
	if (ResetCounter()) m_Streak.Restart();
	m_Streak.m_CurrentHeadShots = GetStatistic().m_Shooting.HeadShots;		// Head shots at normal speed don't count
}
