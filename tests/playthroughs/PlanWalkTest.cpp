#include "engine/harness/Rehearsal.h"
#include "tests/support/WorldTest.h"

struct PlanWalk : WorldTest, testing::WithParamInterface<const char *> { };

TEST_P(PlanWalk, ReachesItsEnd)
{
	Rehearsal level(GetParam());
	EXPECT_EQ(level.Play(Text("play ", GetParam())), "");
}

INSTANTIATE_TEST_SUITE_P(Levels, PlanWalk, testing::Values("Outpost", "Foundry", "Derelict"), [](const auto &inInfo) { return inInfo.param; });

using LevelDetails = WorldTest;

TEST_F(LevelDetails, FollowTheOptions)
{
	Rehearsal level("Foundry");
	EXPECT_EQ(level.Play("play Details"), "");
}

using PlanLights = WorldTest;

TEST_F(PlanLights, FailAsThePlayerComes)
{
	Rehearsal level("Derelict");
	EXPECT_EQ(level.Play("play Lights"), "");
}
