#include "engine/harness/Rehearsal.h"
#include "tests/support/WorldTest.h"

using NewGameTest = WorldTest;

TEST_F(NewGameTest, AsZezova) { EXPECT_EQ(Rehearsal("Start").Play("play Story/Zezova"), ""); }
TEST_F(NewGameTest, AsDezo) { EXPECT_EQ(Rehearsal("Start").Play("play Story/Dezo"), ""); }
