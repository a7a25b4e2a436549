#include "engine/harness/Rehearsal.h"
#include "tests/WorldTest.h"

using RoomTest = WorldTest;

TEST_F(RoomTest, AWalkThroughIt)
{
	std::string script;
	ASSERT_TRUE(Resources::ReadText("Rehearsals/Room", script));
	EXPECT_EQ(Rehearsal("Room").Play(script, "Room.txt"), "");
}
