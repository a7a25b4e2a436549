#include "engine/sound/AudioClip.h"
#include "tests/WorldTest.h"
#include "tools/kit/Workshop.h"
#include "tools/kit/sounds/Track.h"
#include <sndfile.hh>

class SoundsTest : public WorldTest
{
protected:
	/// Made twice: the same recipe must give the same file
	Track				Make(const std::string &inRecipe, const std::string &inFile = "A.ogg")
	{
		std::string first;
		for (int i = 0; i < 2; ++i)
		{
			Write("A.sound", "<sound/>");
			testing::internal::CaptureStderr();
			Workshop(m_Folder, m_Folder + "/made").Run();
			testing::internal::GetCapturedStderr();
			Write("A.sound", inRecipe);
			EXPECT_EQ(Workshop(m_Folder, m_Folder + "/made").Run().m_NumBad, 0);
			const std::string made = Resources::ReadFile(m_Folder + "/made/" + inFile);
			if (i == 1) EXPECT_TRUE(made == first) << inFile;
			first = made;
		}
		return Read(m_Folder + "/made/" + inFile);
	}

	static Track		Read(const std::string &inFile)
	{
		SndfileHandle file(inFile);
		Track track(size_t(file.frames()), size_t(file.channels()), false);
		std::vector<float> samples(track.GetLength() * track.m_Channels.size());
		file.read(samples.data(), sf_count_t(samples.size()));
		for (size_t i = 0; i < samples.size(); ++i) track.m_Channels[i % track.m_Channels.size()][i / track.m_Channels.size()] = samples[i];
		return track;
	}
};

TEST_F(SoundsTest, AreAsLongAndAsLoudAsTheirRecipesSay)
{
	for (const char *const sound : { "<tone pitch='A3 > 80'/>", "<noise high='6000' fade='0.1'/>", "<throat drive='4'/>", "<room><group count='9' step='0.05~0.01'><ring partials='800 1 0.1, 1370 0.5 0.2'/></group></room>" })
		for (const float loudness : { -30.0f, -14.0f })
		{
			const Track track = Make(Text("<sound length='0.6' loudness='", loudness, "'>", sound, "</sound>"));
			EXPECT_NEAR(track.GetSeconds(), 0.6, 1e-4);
			EXPECT_NEAR(GetLoudness(track, 0.4f), loudness, 1) << sound;
			EXPECT_LT(*std::max_element(track.m_Channels[0].begin(), track.m_Channels[0].end()), 1) << sound;
		}
}
