#include "engine/harness/Script.h"
#include "tests/support/WorldTest.h"
#include "tools/pilot/Outfit.h"
#include "tools/pilot/Pilot.h"

/// He reacts late, never steps back, and heals only when his health is red
struct BeginnerTest : WorldTest
{
	static int CountDeaths(const std::string &inMission)
	{
		const std::string name = "Levels/" + inMission, text = "restarts 20\n" + Script::Find(name);
		Rehearsal level(inMission, Outfit{ .m_Difficulty = DifficultyDefs::Difficulty::Medium }.AddTo({ .m_Seed = 1 }, text));
		Pilot::Of(level).TakeUp(EHabit::PlayAsBeginner);
		EXPECT_EQ(level.Play(text, name), "");
		return Pilot::Of(level).GetTally().m_Deaths;
	}
};

TEST_F(BeginnerTest, FindsNoMissionMuchHarderThanThoseAroundIt)
{
	static constexpr const char *cStory[] = { "Awakening00", "Awakening01", "Awakening02", "Awakening03", "Awakening04",
		"ZeroLabs00", "ZeroLabs01", "ZeroLabs02", "ZeroLabs03", "DiveduZered00", "DiveduZered01", "DiveduZered02", "Exodus00" };
	static constexpr int cByChance = 2;										// Deaths that may be bad luck
	std::vector<int> deaths;
	for (const char *mission : cStory) deaths.push_back(CountDeaths(mission));
	for (size_t i = 1; i + 1 < deaths.size(); ++i)
		EXPECT_LE(deaths[i], deaths[i - 1] + deaths[i + 1] + cByChance) << "in " << cStory[i] << ": twice as many as in the missions around it. Send fewer"
			" enemies at once, or weaker ones";
}
