#include "engine/sound/SoundHeader.h"
#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundFile.h"
#include "tests/support/WorldTest.h"
#include <sndfile.hh>

struct SoundHeaderTest : WorldTest
{
	static auto				Pack(const std::string &inFile)					{ return std::make_shared<const std::string>(Resources::ReadFile(inFile)); }
};

TEST_F(SoundHeaderTest, TheHeaderAgreesWithTheDecoder)
{
	const std::string file = m_Folder + "/Noise.ogg";
	for (const SoundHeader &written : { SoundHeader{ 100, 22050, 1 }, SoundHeader{ 240001, 48000, 2 } })
	{
		{
			SndfileHandle encoder(file, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, written.m_Channels, written.m_Rate);
			for (int64_t i = 0; i < written.m_NumFrames; ++i)
			{
				const float frame[2] = { float(i * i % 1009) / 2000, float(i * i % 997) / 2000 };
				encoder.writef(frame, 1);
			}
		}
		const SoundHeader read = SoundHeader::Read(Pack(file));
		EXPECT_EQ(read.m_NumFrames, SoundFile(Pack(file)).GetNumFrames());
		EXPECT_EQ(read.m_Rate, written.m_Rate);
		EXPECT_EQ(read.m_Channels, written.m_Channels);
	}

	const auto cut = std::make_shared<const std::string>(Resources::ReadFile(file).substr(0, 200));
	EXPECT_THROW(SoundHeader::Read(cut), std::runtime_error);
}

/// Compression makes the peaks of the loudest sounds exceed the range of a sample
TEST_F(SoundHeaderTest, TheLoudestSoundsDoNotCrackle)
{
	static constexpr int cHalf = 50, cFrames = 4800;
	const std::string file = m_Folder + "/Loud.ogg";
	{
		SndfileHandle encoder(file, SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 1, 48000);
		std::vector<float> samples;
		for (int i = 0; i < cFrames; ++i) samples.push_back(i / cHalf % 2 == 0? 1 : -1);
		encoder.write(samples.data(), cFrames);
	}
	SoundFile sound(Pack(file));
	const std::vector<int16_t> &samples = sound.Read(cFrames);
	ASSERT_EQ(samples.size(), size_t(cFrames));
	for (int i = 0; i < cFrames; ++i)
		if (const int at = i % cHalf; at > 5 && at < cHalf - 5) ASSERT_EQ(samples[size_t(i)] > 0, i / cHalf % 2 == 0) << i;
}

/// Fights change the music at the next bar
TEST_F(SoundHeaderTest, AMusicFileTellsTheLengthOfItsBar)
{
	const std::pair<const char *, float> cComments[] = { { "bar 2.4", 2.4f }, { "by nobody", 0.0f }, { "", 0.0f } };
	for (const auto &[comment, bar] : cComments)
	{
		const std::string name = Text("Music", comment[0] == 0? "" : comment + std::string(comment).size() - 1);
		{
			SndfileHandle encoder(Text(m_Folder, "/", name, ".ogg"), SFM_WRITE, SF_FORMAT_OGG | SF_FORMAT_VORBIS, 1, 48000);
			encoder.setString(SF_STR_COMMENT, comment);
			const std::vector<float> silence(4800);
			encoder.write(silence.data(), 4800);
		}
		EXPECT_FLOAT_EQ(Resources::Load<AudioClip>(name)->ReadBar(), bar) << comment;
	}
}
