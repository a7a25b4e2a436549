#include "engine/harness/Rehearsal.h"
#include "tests/support/WorldTest.h"

using MissionTest = WorldTest;

TEST_F(MissionTest, FromTheCutSceneToTheScriptedEnemy)
{
	EXPECT_EQ(Rehearsal("Workshop").Play("play Mission"), "");
}
