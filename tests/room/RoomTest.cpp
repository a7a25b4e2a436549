#include "engine/harness/Rehearsal.h"
#include "tests/WorldTest.h"

using RoomTest = WorldTest;

TEST_F(RoomTest, AWalkThroughIt)
{
	std::string script;
	ASSERT_TRUE(Resources::ReadText("Rehearsals/Room", script));
	EXPECT_EQ(Rehearsal("Room").Play(script, "Room.txt"), "");
}

TEST_F(RoomTest, NobodyIsPushedThroughTheFloorByTheLift)
{
	EXPECT_EQ(Rehearsal("Room").Play(R"(
		set /Player at = -2 0.13 5.15
		expect /Lift Lift.m_IsUp in 6
		set /Player at = -2 0.02 5.15
		expect /Lift at.y < 0.01 in 8
		wait 1
		expect /Player at.y > 0.1
		walk to 0 0 2
		expect /Player at.y >= 0
	)"), "");
}
