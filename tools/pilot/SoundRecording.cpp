#include "tools/pilot/SoundRecording.h"
#include "engine/core/Text.h"
#include "engine/sound/SoundDevice.h"
#include <sndfile.hh>
#include <stdexcept>

struct SoundRecording::File : SndfileHandle { using SndfileHandle::SndfileHandle; };

static int GetFormat(std::string_view inFile)
{
	if (inFile.ends_with(".flac")) return SF_FORMAT_FLAC | SF_FORMAT_PCM_16;
	return inFile.ends_with(".ogg")? SF_FORMAT_OGG | SF_FORMAT_VORBIS : SF_FORMAT_WAV | SF_FORMAT_PCM_16;
}

SoundRecording::SoundRecording(const std::string &inFile) : m_File(std::make_unique<File>(inFile, SFM_WRITE, GetFormat(inFile), 2, SoundDevice::cMixRate))
{
	if (m_File->error() != 0) throw std::runtime_error(Text(inFile, ": ", m_File->strError()));
	if (!SoundDevice::OpenForTests()) throw std::runtime_error("the mixer can't be opened");
}

SoundRecording::~SoundRecording() { SoundDevice::Close(); }

void SoundRecording::Add(float inSeconds)
{
	const std::vector<float> samples = SoundDevice::Mix(inSeconds);
	m_File->writef(samples.data(), sf_count_t(samples.size() / 2));
}
