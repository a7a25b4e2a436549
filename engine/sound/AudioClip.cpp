#include "engine/sound/AudioClip.h"
#include <filesystem>
#include <sndfile.hh>
#include <stdexcept>

RESOURCE(AudioClip, "ogg wav flac");

void AudioClip::Load(const std::string &inFile)
{
	SndfileHandle file(inFile);
	if (file.error() != 0) throw std::runtime_error(file.strError());
	if (file.channels() > 2) throw std::runtime_error("more than 2 channels");
	m_Rate = file.samplerate();
	m_Channels = file.channels();
	m_IsFlat = std::filesystem::path(inFile).stem().extension() == ".flat";
	m_Samples.resize(size_t(file.frames()) * m_Channels);
	m_Samples.resize(size_t(std::max<sf_count_t>(file.read(m_Samples.data(), sf_count_t(m_Samples.size())), 0)));
	if (m_Samples.empty()) throw std::runtime_error("no sound in it");
}
