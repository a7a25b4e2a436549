#include "tools/kit/speech/LineScript.h"
#include "tests/support/WorldTest.h"

struct LineScriptTest : WorldTest
{
	LineScript			Read(const std::string &inText)
	{
		Write("Lines/Test.lines", inText);
		return LineScript::Read(m_Folder + "/Lines/Test.lines");
	}
};

TEST_F(LineScriptTest, EachCharacterGetsHisOwnLinesAndEverybodyElses)
{
	Write("Lines/Shared.lines", "levels Other\nC Text Shared & plain");
	const LineScript script = Read("levels One Two\nuse Shared\nA.S Zezova Hers\nA.S Dezo His | Hiss\nB Pell Over");
	EXPECT_EQ(script.m_Levels, (std::vector<std::string>{ "One", "Two" }));
	const std::string table = script.WriteTable("DezoVuvo");
	for (const char *part : { "DEZO[-] His\"", "Lines/Test.A.S.Dezo", "Lines/Test.B", "m_Text=\"Shared &amp; plain\" />" })
		EXPECT_NE(table.find(part), table.npos) << part << " is missing in " << table;
	EXPECT_EQ(table.find("Hers"), table.npos);
}

TEST_F(LineScriptTest, AMistakeIsToldWithItsLine)
{
	const std::pair<const char *, const char *> cases[] = {
		{ "\nA Nobody Hello", "Test.lines:2: there is no speaker" },
		{ "A Pell", "Test.lines:1: A has no text" },
		{ "A Pell One\nA Dezo Two", "Test.lines:2: A stands twice" },
		{ "A Dezo One", "A is missing for ZezovaRevav" },
		{ "use Test", "nested" } };
	for (const auto &[text, error] : cases)
		try
		{
			Read(text);
			ADD_FAILURE() << text << " was taken";
		}
		catch (const std::exception &e) { EXPECT_NE(std::string_view(e.what()).find(error), std::string_view::npos) << e.what(); }
}

TEST_F(LineScriptTest, EverySpeakerIsAsLoudAsHeShouldBeAndNeverClips)
{
	for (const LineSpeaker &speaker : ReadSpeakers(Resources::FindFile("Lines/Speakers", "xml")))
	{
		if (speaker.voice.empty()) continue;
		const Track track = speaker.Say("Open the door.");
		EXPECT_NEAR(GetLoudness(track, 0.4f), speaker.loudness, 1.5) << speaker.name;
		EXPECT_LT(std::ranges::max(track.m_Channels[0]), 1) << speaker.name;
		EXPECT_NEAR(track.GetSeconds(), 1.5, 0.8) << speaker.name;
	}
}
