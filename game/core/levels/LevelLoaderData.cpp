#include "game/core/levels/LevelLoaderData.h"
#include "engine/core/Log.h"
#include "game/core/levels/MissionTable.h"
#include <algorithm>

/// A range of level numbers, and the type of these levels. Levels in MissionTable.h need no range
struct LevelRange
{
	int							m_First, m_Last;
	LevelLoaderData::LevelTypes	m_Type;
};
using enum LevelLoaderData::LevelTypes;
static constexpr LevelRange cLevelTypeMap[] = { { 0, 0, Utility }, { 50, 59, Survive }, { 80, 91, BioHazard }, { 100, 150, Utility }, { 200, 200, Utility } };

#define LEVEL(inLevel, ...)		case Levels::inLevel:
LevelLoaderData::LevelTypes LevelLoaderData::GetLevelType(Levels inLevel)
{
	switch (inLevel)
	{
	FOR_EACH_STORY_MISSION(LEVEL)	return Story;
	FOR_EACH_DAILY_MISSION(LEVEL)	return Daily;
	default:						break;
	}
	for (const LevelRange &range : cLevelTypeMap)
		if (int(inLevel) >= range.m_First && int(inLevel) <= range.m_Last) return range.m_Type;
	return Unknown;
}

LevelLoaderData::Levels LevelLoaderData::GetFromString(std::string_view inText)
{
	auto isSame = [](char inA, char inB) { return std::tolower(uint8_t(inA)) == std::tolower(uint8_t(inB)); };
	for (const EnumNames::Row &row : NamesOf(Levels()).m_Rows)
		if (std::ranges::equal(row.m_Name, inText, isSame)) return Levels(row.m_Value);
	return Levels::NONE;
}

void LevelLoaderData::DoSanityCheck()
{
	for (const EnumNames::Row &row : NamesOf(Levels()).m_Rows)
		if (GetLevelType(Levels(row.m_Value)) == Unknown) Log::Error("Undefined type for Level: ", row.m_Name);
}
