#pragma once
#include "engine/core/Enum.h"

/// All missions, each with its code, its number (the hundreds of its IDs), its number of objectives, and the way in which its own enumeration names them
#define FOR_EACH_MISSION(inRow) \
	inRow(AW00,		0,	7,	P_Obj) \
	inRow(AW01,		1,	8,	P_Obj) \
	inRow(AW02,		2,	6,	P_Obj) \
	inRow(AW03,		3,	6,	AW03_P_Obj) \
	inRow(AW04,		4,	7,	AW04_P_Obj) \
	inRow(ZER00,	5,	4,	ZER00_P_Obj) \
	inRow(ZER01,	6,	4,	ZER01_P_Obj) \
	inRow(ZER02,	7,	6,	ZER02_P_Obj) \
	inRow(ZER03,	8,	6,	ZER03_P_Obj) \
	inRow(SYS00,	9,	1,	SYS00_P_Obj) \
	inRow(SYS01,	10,	3,	SYS01_P_Obj) \
	inRow(SYS02,	11,	6,	SYS02_P_Obj) \
	inRow(EXO00,	12,	2,	EXO00_P_Obj) \
	inRow(DAY00,	13,	4,	DAY00_P_Obj) \
	inRow(DAY01,	14,	4,	DAY01_P_Obj) \
	inRow(DAY02,	15,	11,	DAY02_P_Obj) \
	inRow(DAY03,	16,	5,	DAY03_P_Obj) \
	inRow(DAY04,	17,	5,	DAY04_P_Obj)

// OBJECTIVES_3(P_Obj, 2) is "P_Obj1 = 201, P_Obj2, P_Obj3,"
#define OBJECTIVES_1(inName, inNumber)		inName##1 = inNumber##01,
#define OBJECTIVES_2(inName, inNumber)		OBJECTIVES_1(inName, inNumber) inName##2,
#define OBJECTIVES_3(inName, inNumber)		OBJECTIVES_2(inName, inNumber) inName##3,
#define OBJECTIVES_4(inName, inNumber)		OBJECTIVES_3(inName, inNumber) inName##4,
#define OBJECTIVES_5(inName, inNumber)		OBJECTIVES_4(inName, inNumber) inName##5,
#define OBJECTIVES_6(inName, inNumber)		OBJECTIVES_5(inName, inNumber) inName##6,
#define OBJECTIVES_7(inName, inNumber)		OBJECTIVES_6(inName, inNumber) inName##7,
#define OBJECTIVES_8(inName, inNumber)		OBJECTIVES_7(inName, inNumber) inName##8,
#define OBJECTIVES_11(inName, inNumber)		OBJECTIVES_8(inName, inNumber) inName##9, inName##10, inName##11,

#define MISSION_OFFSET(inMission, inNumber, inCount, inName)		inMission = inNumber##00,
#define MISSION_OBJECTIVES(inMission, inNumber, inCount, inName)	OBJECTIVES_##inCount(inMission##_P_Obj, inNumber)
#define MISSION_ENUM(inMission, inNumber, inCount, inName)			CLASS_ENUM(Objective##inMission, OBJECTIVES_##inCount(inName, inNumber))

/// The IDs of all objectives. Each is unique in the game
class ObjectiveDefs
{
public:
	CLASS_ENUM(MissionOffsets, FOR_EACH_MISSION(MISSION_OFFSET))
	CLASS_ENUM(ObjectivesAll, FOR_EACH_MISSION(MISSION_OBJECTIVES))			///< AW00_P_Obj1 = 1 to DAY04_P_Obj5 = 1705, for missions' code
	FOR_EACH_MISSION(MISSION_ENUM)											///< ObjectiveAW00 to ObjectiveDAY04, for their scenes
};

#undef MISSION_OFFSET
#undef MISSION_OBJECTIVES
#undef MISSION_ENUM
