#include "game/progression/achievements/GlobalGuards.h"
#include "game/core/saves/DatabaseWrapper.h"
#include "game/core/saves/GlobalGameStatistic.h"
#include "game/progression/achievements/AchievementDatabase.h"

using Augmentation = AugmentationXMLSerialization::Augmentation;
using Weapon = DatabaseWrapper::Weapon;

static const StatisticData::Shooting &GetShooting() { return GlobalGameStatistic::m_GlobalData.m_Shooting; }
static const StatisticData::Other &GetOther() { return GlobalGameStatistic::m_GlobalData.m_Other; }

static const std::vector<Augmentation> &GetAugmentations()
{
	DataManager::Initialize();
	return DataManager::m_AugmentationList.Augmentations;
}

static const std::vector<Weapon> &GetWeapons()
{
	DataManager::Initialize();
	return DataManager::m_WeaponList.Weapons;
}

static bool IsAtTopLevel(const Augmentation &inAugmentation) { return inAugmentation.AugmentationLevel >= int(inAugmentation.Properties.size()) - 1; }

bool AchievementGuardBaseGlobal::IsFullyAugmented() { return std::ranges::all_of(GetAugmentations(), &IsAtTopLevel); }

static bool HasUpgrades(const Weapon &inWeapon)
{
	using enum WeaponDefs::WeaponID;
	static constexpr WeaponDefs::WeaponID cWithout[] = { Error, Hands, Paralyzer, FragGrenade, ShockGrenade, TripMine, ChainSaw };
	return std::ranges::find(cWithout, inWeapon.WeaponID) == std::end(cWithout);
}

static bool IsAnyWeaponUpgraded()
{
	return std::ranges::any_of(GetWeapons(), [](const Weapon &inWeapon) { return HasUpgrades(inWeapon) && DatabaseWrapper::InWeaponFullyUpgraded(inWeapon); });
}

static bool IsEverythingUpgraded()
{
	auto isDone = [](const Weapon &inWeapon) { return !HasUpgrades(inWeapon) || DatabaseWrapper::InWeaponFullyUpgraded(inWeapon); };
	return AchievementGuardBaseGlobal::IsFullyAugmented() && std::ranges::all_of(GetWeapons(), isDone);
}

static bool AreAllArenasSurvived()
{
	auto isDone = [](const EnumNames::Row &inRow)
	{
		return !inRow.m_Name.starts_with("SUR") || AchievementDatabase::IsAchievementFulfiled(AchievementDefs::ID(inRow.m_Value));
	};
	return std::ranges::all_of(NamesOf(AchievementDefs::ID()).m_Rows, isDone);
}

/// Makes the watchers of all global achievements. The number in an ID may be out of date: GEN_08_K20_P needs 50 kills. The IDs must stay as they are, since the
/// games service knows the achievements by them
std::vector<AchievementGuardBaseGlobal> AchievementGuardBaseGlobal::CreateAll()
{
	using enum AchievementDefs::ID;
	return
	{
		{ GEN_02_RC20_,		[]() { return GetOther().HealChamberUsed >= 20; } },
		{ GEN_07_FAL_,		&AreAllArenasSurvived },
		{ GEN_06_FC_70,		[]() { return GetOther().MoneyCollected >= 500'000; } },
		{ GEN_05_UPAT_M,	[]() { return std::ranges::any_of(GetAugmentations(), &IsAtTopLevel); } },
		{ GEN_03_UPW_M,		&IsAnyWeaponUpgraded },
		{ GEN_04_UPAWAA_M,	&IsEverythingUpgraded },
		{ GEN_01_K100_WH,	[]() { return GetShooting().HeadShots >= 100; } },
		{ GEN_08_K20_P,		[]() { return GetShooting().ZombiesKilledWithParalyzer >= 50; } },
		{ GEN_09_K50_P,		[]() { return GetShooting().ZombiesKilledWithParalyzer >= 100; } },
		{ GEN_10_K100_P,	[]() { return GetShooting().ZombiesKilledWithParalyzer >= 500; } },
		{ GEN_11_K500_,		[]() { return GetShooting().ZombiesKilled >= 500; } },
		{ GEN_12_K1000_,	[]() { return GetShooting().ZombiesKilled >= 1000; } },
		{ GEN_13_K5000_,	[]() { return GetShooting().ZombiesKilled >= 5000; } },
		{ GEN_14_K10000_,	[]() { return GetShooting().ZombiesKilled >= 10'000; } },
		{ GEN_15_CA_90,		[]() { return AchievementDatabase::GetFulfiledRelative() >= 0.9f; } },
	};
}
