#include "engine/harness/Script.h"
#include "tests/support/LevelStory.h"
#include "tests/support/WorldTest.h"
#include "tools/pilot/Outfit.h"
#include "tools/pilot/Pilot.h"

/// Plays each script of content/Rehearsals/Levels in the scene of its name
struct WalkthroughsTest : WorldTest, testing::WithParamInterface<std::string> { };

TEST_P(WalkthroughsTest, ThePilotGetsThrough)
{
	const std::string name = "Levels/" + GetParam(), text = Script::Find(name);
	for (const ScriptStep &step : Script(text, name).m_Steps)
	{
		const std::string verb = Words(step.m_Text).Take("a step");
		ASSERT_FALSE(verb == "set" || verb == "call") << step.m_Place << ": a level is played by real inputs alone, not by \"" << verb << "\"";
	}
	LevelStory story;
	Rehearsal::Settings settings = Outfit().AddTo({ }, text);
	story.Follow(settings);
	Rehearsal level(GetParam(), settings);
	Pilot::Of(level).Watch();
	EXPECT_EQ(level.Play(text, name), "");
	EXPECT_EQ(story.Compare(GetParam()), "");
}

INSTANTIATE_TEST_SUITE_P(, WalkthroughsTest, testing::ValuesIn(Script::List(PROJECT_CONTENT "/Rehearsals/Levels")),
	[](const auto &inCase) { return inCase.param; });
