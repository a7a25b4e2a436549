#include "engine/harness/Script.h"
#include "tests/support/WorldTest.h"
#include "tools/pilot/Outfit.h"
#include "tools/pilot/Pilot.h"

using Difficulty = DifficultyDefs::Difficulty;

/// The first five missions forgive who reacts late, never steps back and heals only when his health is red
struct BeginnerTest : WorldTest, testing::WithParamInterface<std::string>
{
	static int CountDeaths(Difficulty inDifficulty, uint64_t inSeed)
	{
		const std::string name = "Levels/" + GetParam(), text = Script::Find(name);
		Rehearsal level(GetParam(), Outfit{ .m_Difficulty = inDifficulty }.AddTo({ .m_Seed = inSeed }, text));
		Pilot::Of(level).TakeUp(EHabit::PlayAsBeginner);
		EXPECT_EQ(level.Play(text, name), "");
		return Pilot::Of(level).GetTally().m_Deaths;
	}

	/// Of two runs the better one counts: one unlucky moment isn't the mission's fault
	static void ExpectDeaths(Difficulty inDifficulty, int inMost)
	{
		int deaths = CountDeaths(inDifficulty, 1);
		if (deaths > inMost) deaths = std::min(deaths, CountDeaths(inDifficulty, 2));
		EXPECT_LE(deaths, inMost) << "on " << ToName(inDifficulty) << ". The first missions shall forgive beginners: send fewer enemies at once, or later ones,"
			" or lengthen the pauses of AttackTurns";
	}
};

TEST_P(BeginnerTest, HeDiesAtMostOnceOnMediumAndNeverOnEasy)
{
	ExpectDeaths(Difficulty::Medium, 1);
	ExpectDeaths(Difficulty::Easy, 0);
}

INSTANTIATE_TEST_SUITE_P(, BeginnerTest, testing::Values("Awakening00", "Awakening01", "Awakening02", "Awakening03", "Awakening04"),
	[](const auto &inCase) { return inCase.param; });
