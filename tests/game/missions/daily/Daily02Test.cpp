#include "tests/support/MissionPlayTest.h"

namespace
{
	struct Daily02Test : MissionPlayTest
	{
		Daily02Test() : MissionPlayTest("Daily02") { }
	};
}

TEST_F(Daily02Test, WhoGoesBackFindsEverythingAndEveryTunnelSealed)
{
	ASSERT_EQ(WalkUnhurtUpTo("use Terminal"), "");
	EXPECT_EQ(Collect({ "Cells", "Crossing", "Canteen", "Luggage", "Blue" }, { }, { }), "");
	for (const char *line : { "Blue", "Amber", "Red" }) EXPECT_EQ(Play(Text("expect \"", line, " Seal\" Toggle_Tween_Component.IsON")), "");
	EXPECT_EQ(WalkUnhurtUpTo(), "");
}

TEST_F(Daily02Test, WhoDiesDuringACutSceneGoesOn)
{
	ASSERT_EQ(WalkUnhurtUpTo("picture 08-door.jpg"), "");
	ASSERT_EQ(DieAndRevive(), "");
	EXPECT_EQ(WalkUnhurtUpTo(), "");
}
