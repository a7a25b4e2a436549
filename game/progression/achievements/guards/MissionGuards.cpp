#include "game/core/saves/MissionStatistic.h"
#include "game/progression/achievements/guards/AG_SetCompleted.h"
#include "game/progression/achievements/guards/AbilityGuards.h"
#include "game/progression/achievements/guards/DamageGuards.h"
#include "game/progression/achievements/guards/StateGuards.h"
#include "game/progression/achievements/guards/WeaponGuards.h"

// The guards of the story's missions. Each name tells the mission it is meant for

/// Defines a guard's class: its name, its base class, and the arguments of the base's constructor
#define MISSION_GUARD(inName, inBase, ...) \
	struct inName : inBase { inName() : inBase(__VA_ARGS__) { } }; \
	COMPONENT(inName)

namespace
{
	using WeaponSize = WeaponDefs::WeaponSize;
	using NoHitAndKillAll = AG_SetCompleted<AG_NoHit, AG_KillAll>;
	using NoHealAndNoAbility = AG_SetCompleted<AG_HealChamber_NoHeal, AG_SpecialAbility_NoUse>;
	using Score75InTime = AG_SetCompleted<AG_Score75, AG_TimeGuard_3Minutes>;

	/// Fulfilled when every credit of the level is collected
	struct AG_AW01_Money : AchievementGuardBase
	{
		bool			IsFulfiled() const override { return GetStatistic().m_Other.MoneyCollected >= GetStatistic().m_Other.MoneyCollectedTotal; }
	};

	struct AG_AW03_HeadShots : AchievementGuardBase
	{
		FIELD(int, HeadShotCount, 7);

		bool			IsFulfiled() const override							{ return GetStatistic().m_Shooting.HeadShots >= HeadShotCount; }
	};

	COMPONENT(AG_AW01_Money);
	COMPONENT(AG_AW03_HeadShots);

	MISSION_GUARD(AG_AW00_Paralyzer, AG_WeaponFireGuard, WeaponSize::Special);
	MISSION_GUARD(AG_AW01_TurretHit, AG_TurretHit);
	MISSION_GUARD(AG_AW02_Kill5NoReload, AchievementGuardWeaponReload, { .m_KilledGuard = 5 });
	MISSION_GUARD(AG_AW02_NoHit, AG_NoHit);
	MISSION_GUARD(AG_AW03_KillAll, AG_KillAll);
	MISSION_GUARD(AG_AW04_HealChamber, AG_HealChamber_NoHeal);
	MISSION_GUARD(AG_AW04_SmallWeapon, AG_WeaponFireGuard, WeaponSize::Small);

	MISSION_GUARD(AG_ZL00_AllAugmentations, AG_AugmentationGuard);
	MISSION_GUARD(AG_ZL00_Kill10HSInSpecialAbility, AG_SpecialAbilityKillGuard, { .m_HeadShotsGuard = 10 });
	MISSION_GUARD(AG_ZL01_AllAugmentations, AG_AugmentationGuard);
	MISSION_GUARD(AG_ZL01_InTime_Score75, Score75InTime);
	MISSION_GUARD(AG_ZL02_NoHit_KillAll, NoHitAndKillAll);
	MISSION_GUARD(AG_ZL02_NoSpecialAbility, AG_SpecialAbility_NoUse);
	MISSION_GUARD(AG_ZL03_Kill6HSNoReload, AchievementGuardWeaponReload, { .m_HeadShotsGuard = 6 });
	MISSION_GUARD(AG_ZL03_Success85, AG_Score85);

	MISSION_GUARD(AG_SS00_NoSpecialAbility_NoHealing, NoHealAndNoAbility);
	MISSION_GUARD(AG_SS00_TurretHit, AG_TurretHit);
	MISSION_GUARD(AG_SS01_NoHit_KillAll, NoHitAndKillAll);
	MISSION_GUARD(AG_SS01_OneTypeWeapon, AG_WeaponFireGuard, WeaponSize::None);
	MISSION_GUARD(AG_SS02_HealChamber, AG_HealChamber_NoHeal);
	MISSION_GUARD(AG_SS02_NoHit, AG_NoHit);
	MISSION_GUARD(AG_SS02_TimeLimit, AG_TimeGuard_4Minutes);
}
