#include "game/progression/achievements/guards/WeaponGuards.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/enemies/special/PinnedPlayer.h"
#include "game/progression/achievements/AchievementDatabase.h"
#include "game/weapons/damage/BattleManager.h"
#include "game/weapons/shooting/fp_FPSShooter.h"

using WeaponID = WeaponDefs::WeaponID;
using WeaponSize = WeaponDefs::WeaponSize;

void AchievementGuardWeaponReload::OnFirstRun()
{
	m_Streak.m_CurrentHeadShots = GetStatistic().m_Shooting.HeadShots;
	for (fp_FPSShooter *shooter : GetShooters())
	{
		shooter->OnWeaponReload.Add(this, [this](WeaponID) { m_Streak.Restart(); });
		shooter->OnWeaponFired.Add(this, [this](WeaponID inWeapon, WeaponSize)
		{
			if (inWeapon == WeaponID::Paralyzer) m_Streak.Restart();
		});
	}
	BattleManager::OnDeath.Add(this, [this](int, IBrain &)
	{
		if (m_Streak.AddKill(GetStatistic().m_Shooting.HeadShots)) SetIsFulfiled(true);
	});
}

void AG_WeaponFireGuard::OnFirstRun()
{
	for (fp_FPSShooter *shooter : GetShooters()) shooter->OnWeaponFired.Add(this, &AG_WeaponFireGuard::OnWeaponFired);
}

void AG_WeaponFireGuard::OnWeaponFired(WeaponID, WeaponSize inSize)
{
	// While a brute holds the player, the game fires the shot that frees them, so this shot doesn't count
	if (PinnedPlayer::m_Holder) return;
	if (m_WeaponSize == WeaponSize::None) m_WeaponSize = inSize;
	if (inSize != m_WeaponSize) m_ShotFromOtherWeapon = true;
}

bool AG_WeaponFireGuard::IsFulfiled() const { return AchievementDatabase::IsMissionFinished && !m_ShotFromOtherWeapon; }
