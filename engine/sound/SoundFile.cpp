#include "engine/sound/SoundFile.h"
#include <algorithm>
#include <cmath>
#include <sndfile.hh>
#include <stdexcept>

struct SoundFile::Handle : SndfileHandle { using SndfileHandle::SndfileHandle; };

SoundFile::SoundFile(const std::string &inFile) : m_Handle(std::make_unique<Handle>(inFile))
{
	if (m_Handle->error() != 0) throw std::runtime_error(m_Handle->strError());
}

SoundFile::~SoundFile() = default;
int64_t SoundFile::GetNumFrames() const { return m_Handle->frames(); }
int SoundFile::GetChannels() const { return m_Handle->channels(); }
int SoundFile::GetRate() const { return m_Handle->samplerate(); }

std::string SoundFile::GetComment() const
{
	const char *const comment = m_Handle->getString(SF_STR_COMMENT);
	return comment != nullptr? comment : "";
}

void SoundFile::GoTo(int64_t inFrame) { m_Handle->seek(std::clamp<int64_t>(inFrame, 0, GetNumFrames()), SEEK_SET); }

const std::vector<int16_t> &SoundFile::Read(int64_t inFrames, bool inIsLooped)
{
	m_Raw.resize(size_t(inFrames * GetChannels()));
	int64_t done = 0;
	for (int empty = 0; done < inFrames && empty < 2; )
	{
		const int64_t read = std::max<int64_t>(m_Handle->readf(m_Raw.data() + done * GetChannels(), inFrames - done), 0);
		empty = read > 0? 0 : empty + 1;
		done += read;
		if (done == inFrames || !inIsLooped) break;
		GoTo(0);
	}
	m_Samples.resize(size_t(done * GetChannels()));
	// Louder samples would overflow and crackle
	for (size_t i = 0; i < m_Samples.size(); ++i) m_Samples[i] = int16_t(std::lrint(std::clamp(m_Raw[i], -1.0f, 1.0f) * 32767));
	return m_Samples;
}
