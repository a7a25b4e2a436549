#include "engine/harness/Script.h"
#include "tests/support/WorldTest.h"
#include "tools/pilot/Outfit.h"
#include "tools/pilot/Pilot.h"

using Difficulty = DifficultyDefs::Difficulty;

/// The first five missions forgive who reacts late, never steps back and heals only when his health is red
struct BeginnerTest : WorldTest, testing::WithParamInterface<std::string>
{
	static int CountDeaths(Difficulty inDifficulty)
	{
		const std::string name = "Levels/" + GetParam(), text = Script::Find(name);
		Rehearsal level(GetParam(), Outfit{ .m_Difficulty = inDifficulty }.AddTo({ }, text));
		Pilot::Of(level).TakeUp(EHabit::PlayAsBeginner);
		EXPECT_EQ(level.Play(text, name), "");
		return Pilot::Of(level).GetTally().m_Deaths;
	}
};

TEST_P(BeginnerTest, HeDiesAtMostOnceOnMediumAndNeverOnEasy)
{
	EXPECT_LE(CountDeaths(Difficulty::Medium), 1);
	EXPECT_EQ(CountDeaths(Difficulty::Easy), 0);
}

INSTANTIATE_TEST_SUITE_P(, BeginnerTest, testing::Values("Awakening00", "Awakening01", "Awakening02", "Awakening03", "Awakening04"),
	[](const auto &inCase) { return inCase.param; });
