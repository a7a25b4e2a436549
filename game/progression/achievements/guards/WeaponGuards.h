#pragma once
#include "game/progression/achievements/guards/AchievementGuardBase.h"
#include "game/progression/achievements/guards/KillStreak.h"
#include "game/weapons/inventory/WeaponDefs.h"

/// Fulfilled by a streak of kills or head shots without reloading. A shot of the paralyzer, which never reloads, breaks the streak, too
class AchievementGuardWeaponReload : public AchievementGuardCached
{
protected:
	explicit			AchievementGuardWeaponReload(const KillStreak &inGoal) : m_Streak(inGoal) { }

private:
	void				OnFirstRun() override;

	KillStreak			m_Streak;
};

/// Fulfilled if the mission is finished with weapons of one size only. If inSize is None, the first shot decides the size
class AG_WeaponFireGuard : public AchievementGuardBase
{
public:
	bool				IsFulfiled() const override;

protected:
	explicit			AG_WeaponFireGuard(WeaponDefs::WeaponSize inSize)	: m_WeaponSize(inSize) { }

private:
	void				OnFirstRun() override;
	void				OnWeaponFired(WeaponDefs::WeaponID inWeapon, WeaponDefs::WeaponSize inSize);

	WeaponDefs::WeaponSize m_WeaponSize;
	bool				m_ShotFromOtherWeapon = false;
};
