#pragma once
#include "engine/core/Enum.h"
#include "game/core/levels/MissionTable.h"

#define LEVEL_NUMBER(inLevel, inNumber, ...)		inLevel = inNumber,

/// The levels. Each one's name is also that of its scene
class LevelLoaderData
{
public:
	CLASS_ENUM(Levels,
		NONE = 0,
		FOR_EACH_MISSION(LEVEL_NUMBER)
		Nexus = 50, Prophet = 51, Crossroad = 52, Hangar13 = 53, Core = 54, Isolation = 55, Nucleus = 56, AlphaComplex = 57, DeltaSector = 58, CargoHub = 59,
		BH_AlphaComplex = 80, BH_Nexus = 81, BH_Prophet = 82, BH_Crossroad = 83, BH_Hangar13 = 84, BH_Core = 85, BH_Isolation = 86, BH_Nucleus = 87,
		BH_DeltaSector = 89, BH_CargoHub = 90, BH_StormSector = 91,
		MainMenu = 100, WarpGate = 101, ShopMenu = 102, AugmentationMenu = 103, CloudResynchronization = 108, PreCache = 109, SlotSelection = 110,
		Credits = 120, Gallery = 130, Help = 140, Congratulations = 150, IntroPlayer = 160, Empty = 200)
	CLASS_ENUM(LevelTypes, Story, Survive, BioHazard, Daily, Utility, Unknown)

	static LevelTypes	GetLevelType(Levels inLevel);
	static Levels		GetFromString(std::string_view inText);				///< Capitals don't matter. NONE when there is no such level
	static void			DoSanityCheck();									///< Logs an error for each level without a type
};

#undef LEVEL_NUMBER
