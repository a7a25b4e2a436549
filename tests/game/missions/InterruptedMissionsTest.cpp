#include "tests/levels/LevelNames.h"
#include "tests/support/UnhurtMissionTest.h"
#include <sstream>

namespace
{
	struct InterruptedMissionsTest : UnhurtMissionTest, testing::WithParamInterface<std::string>
	{
		InterruptedMissionsTest() : UnhurtMissionTest(GetParam().c_str(), "late") { }
	};
}

TEST_P(InterruptedMissionsTest, APauseSlowTimeAndADeathAfterEachOrderStallNothing)
{
	std::istringstream walkthrough(Script::Find(Text("Levels/", GetParam())));
	for (std::string step; std::getline(walkthrough, step); )
	{
		// This step only turns the view for a picture, more exactly than is possible just after a revival
		if (step.starts_with("look at ")) continue;
		ASSERT_EQ(Play(step), "");
		const bool isOrder = step.starts_with("go ") || step.starts_with("use ") || step.starts_with("follow");
		if (!isOrder || step == "go Exit" || step == "use \"Purge Button\"") continue;
		ASSERT_EQ(Play("press Escape \n wait 1 \n press Escape \n wait 0.5 \n press SpecialAbility"), "") << "after " << step;
		ASSERT_EQ(DieAndRevive(), "") << "after " << step;
	}
}

using Types = LevelLoaderData::LevelTypes;
INSTANTIATE_TEST_SUITE_P(Missions, InterruptedMissionsTest, testing::ValuesIn(GetLevelNames({ Types::Story, Types::Daily })),
	[](const auto &inCase) { return inCase.param; });
