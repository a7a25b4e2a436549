#include "game/menus/framework/MenuConfig.h"
#include "engine/core/Text.h"
#include <gtest/gtest.h>
#include <map>

/// A line that was copied and not changed names two things alike
TEST(MenuConfigTest, MissionsAndAchievementsHaveNamesOfTheirOwn)
{
	std::map<std::string, std::string> names;
	const auto add = [&names](const std::string &inName, const std::string &inWhat)
	{
		if (inName.empty()) return;
		const auto [known, isNew] = names.emplace(inName, inWhat);
		EXPECT_TRUE(isNew) << inWhat << " and " << known->second << " are both called " << inName;
	};
	for (const EnumNames::Row &level : NamesOf(LevelLoaderData::Levels()).m_Rows)
	{
		const bool isPlayedElsewhere = level.m_Name.starts_with("BH_") || level.m_Name.starts_with("Daily");
		if (!isPlayedElsewhere) add(MenuConfig::GetMapNameFromID(LevelLoaderData::Levels(level.m_Value)), level.m_Name);
	}
	EXPECT_GT(names.size(), 20u);
	names.clear();
	for (const EnumNames::Row &one : NamesOf(AchievementDefs::ID()).m_Rows)
		add(std::string(MenuConfig::GetAchievementInfoFromID(AchievementDefs::ID(one.m_Value)).m_Name), one.m_Name);
	EXPECT_GT(names.size(), 50u);
}
