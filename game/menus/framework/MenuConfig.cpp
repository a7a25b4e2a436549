#include "game/menus/framework/MenuConfig.h"
#include "game/core/levels/Mission.h"

std::string MenuConfig::GetMapNameFromID(Levels inLevel)
{
	using enum LevelLoaderData::Levels;
	if (const Mission *const mission = Mission::Find(inLevel)) return mission->m_Name;
	switch (inLevel)
	{
	case Nexus: case BH_Nexus:								return "Nexus";
	case Prophet: case BH_Prophet:							return "Prophet";
	case Crossroad: case BH_Crossroad:						return "Crossroad";
	case Hangar13: case BH_Hangar13:						return "Hangar 13";
	case Core: case BH_Core:								return "Core";
	case Isolation: case BH_Isolation:						return "Isolation";
	case Nucleus: case BH_Nucleus:							return "Nucleus";
	case AlphaComplex: case BH_AlphaComplex:				return "Alpha Complex";
	case DeltaSector: case BH_DeltaSector:					return "Delta Sector";
	case CargoHub: case BH_CargoHub:						return "Cargo Hub";
	default:												return { };
	}
}

Res<Texture> MenuConfig::FindPicture(Levels inLevel)
{
	const std::string &name = ToName(inLevel);
	const Res<Texture> own = Resources::Find<Texture>("Menus/Levels/" + name);
	return own || !name.starts_with("BH_")? own : Resources::Find<Texture>("Menus/Levels/" + name.substr(3));
}

MenuConfig::AchievementInfo MenuConfig::GetAchievementInfoFromID(AchievementDefs::ID inAchievement)
{
	using enum AchievementDefs::ID;
	switch (inAchievement)
	{
	case AW00_01_MF_B:		return { "Awakening", 5 };
	case AW00_02_MF_PA:		return { "Stungun specialist", 15 };
	case AW00_03_MF_H:		return { "Immortal", 10 };
	case AW01_01_MF_B:		return { "Welcome back", 5 };
	case AW01_02_MF_HB:		return { "Save my life", 15 };
	case AW01_03_MF_C:		return { "I need money", 10 };
	case AW02_01_MF_B:		return { "Back in the fight", 5 };
	case AW02_02_MF_WH:		return { "Nothing to sacrifice", 15 };
	case AW02_03_MF_K:		return { "Lie down and stay there", 10 };
	case AW03_01_MF_B:		return { "Double trouble", 5 };
	case AW03_02_MF_KA:		return { "Area clear", 15 };
	case AW03_03_MF_KH:		return { "Weapon specialist", 10 };
	case AW04_01_MF_B:		return { "One way to end", 5 };
	case AW04_02_MF_PW:		return { "Shoot'em down", 10 };
	case AW04_03_MF_HT:		return { "I dont like healing", 15 };
	case ZL00_01_MF_B:		return { "Lab rat", 5 };
	case ZL00_02_MF_AT:		return { "Be perfect", 10 };
	case ZL00_03_MF_KH:		return { "Shake it baby", 15 };
	case ZL01_01_MF_B:		return { "Way to hell", 5 };
	case ZL01_02_MF_AT:		return { "I want to be the best", 10 };
	case ZL01_03_MF_T:		return { "Hurry up", 15 };
	case ZL02_01_MF_B:		return { "Live to fight again", 5 };
	case ZL02_02_MF_KA:		return { "You cannot kill me", 15 };
	case ZL02_03_MF_NA:		return { "Don't need my ability", 10 };
	case ZL03_01_MF_B:		return { "Man of the people", 5 };
	case ZL03_02_MF_KH:		return { "Bull's-eye", 10 };
	case ZL03_03_MF_PR:		return { "I have everything", 15 };
	case SS00_01_MF_B:		return { "Army of darkness", 5 };
	case SS00_02_MF_WH:		return { "Don't waste my time", 10 };
	case SS00_03_MF_NA:		return { "Running man", 15 };
	case SS01_01_MF_B:		return { "The darkest hour", 5 };
	case SS01_02_MF_WH:		return { "That was easy", 15 };
	case SS01_03_MF_W:		return { "Specialist", 10 };
	case SS02_01_MF_B:		return { "Short circuit", 5 };
	case SS02_02_MF_WH:		return { "Take him down!", 15 };
	case SS02_03_MF_T:		return { "Smash and burn baby", 10 };
	case SUR00_01_MF_T:		return { "First blood", 10 };
	case SUR01_01_MF_T:		return { "Search and destroy", 10 };
	case SUR02_01_MF_T:		return { "Last man standing", 10 };
	case SUR03_01_MF_T:		return { "Dominator", 10 };
	case SUR04_01_MF_T:		return { "War hero", 10 };
	case GEN_01_K100_WH:	return { "Eagle eye", 10 };
	case GEN_02_RC20_:		return { "I like healing", 10 };
	case GEN_03_UPW_M:		return { "Take it to the max", 10 };
	case GEN_04_UPAWAA_M:	return { "Maxed out", 10 };
	case GEN_05_UPAT_M:		return { "Augmentor", 10 };
	case GEN_06_FC_70:		return { "Treasure hunter", 30 };
	case GEN_07_FAL_:		return { "Overlord of  survive", 30 };
	case GEN_08_K20_P:		return { "Stungun rookie", 10 };
	case GEN_09_K50_P:		return { "Stungun novice", 20 };
	case GEN_10_K100_P:		return { "Stungun master", 30 };
	case GEN_11_K500_:		return { "Zombie slayer", 10 };
	case GEN_12_K1000_:		return { "Zombie destroyer", 15 };
	case GEN_13_K5000_:		return { "Zombie champion", 20 };
	case GEN_14_K10000_:	return { "Zombie overseer", 25 };
	case GEN_15_CA_90:		return { "Master collector", 50 };
	case GEN_20_CG_NO:		return { "Man of steel", 30 };
	case GEN_21_CG_NM:		return { "I am Legend", 50 };
	case SUR00_02_MF_TN:	return { "Welcome to the jungle", 20 };
	case SUR01_02_MF_TN:	return { "Alone in the dark", 20 };
	case SUR02_02_MF_TN:	return { "Hell on Wheels", 20 };
	case SUR03_02_MF_TN:	return { "Path of Darkness", 20 };
	case SUR04_02_MF_TN:	return { "Art of War", 20 };
	case SUR05_01_MF_T:		return { "Out of Justice", 10 };
	case SUR05_02_MF_TN:	return { "Wake of Death", 20 };
	case SUR06_01_MF_T:		return { "Born to Raise Hell", 10 };
	case SUR06_02_MF_TN:	return { "Man on Fire", 20 };
	case SUR07_01_MF_T:		return { "AlphaComplex - Home sweet home", 2 };
	case SUR07_02_MF_TN:	return { "AlphaComplex - Dancing in the dark", 2 };
	case SUR08_01_MF_T:		return { "CargoHub - Sea Of madness", 2 };
	case SUR08_02_MF_TN:	return { "CargoHub - The price of war", 2 };
	case SUR09_01_MF_T:		return { "DeltaSector - Cowboys from hell", 2 };
	case SUR09_02_MF_TN:	return { "DeltaSector - Fear Of the dark ", 2 };
	case BH00_01_MF_W:		return { "The final sacrifice", 2 };
	case BH01_01_MF_W:		return { "Fight to the end", 2 };
	case BH02_01_MF_W:		return { "Believe in a hero", 2 };
	case BH03_01_MF_W:		return { "Living legend", 2 };
	case BH04_01_MF_W:		return { "Mission Impossible", 2 };
	case BH05_01_MF_W:		return { "Shadow of death", 2 };
	case BH06_01_MF_W:		return { "Dance of death", 2 };
	case BH07_01_MF_W:		return { "Brave new world", 2 };
	case BH08_01_MF_W:		return { "Man of honor", 2 };
	case BH09_01_MF_W:		return { "Lone wolf legend", 2 };
	case DL00_00_MF_B:		return { "Dead or alive", 1 };
	case DL01_00_MF_B:		return { "No more fear", 1 };
	case DL02_00_MF_B:		return { "All Hell breaks loose", 1 };
	case DL03_00_MF_B:		return { "Kill or be killed", 1 };
	case DL04_00_MF_B:		return { "A heart of steel", 1 };
	default:				return { };
	}
}
