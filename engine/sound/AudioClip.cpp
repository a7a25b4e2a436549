#include "engine/sound/AudioClip.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundFile.h"
#include <filesystem>
#include <stdexcept>

RESOURCE(AudioClip, "ogg wav flac");

void AudioClip::Load(const std::string &inFile)
{
	const SoundFile file(inFile);
	if (file.GetChannels() > 2) throw std::runtime_error("more than 2 channels");
	if (file.GetNumFrames() <= 0) throw std::runtime_error("no sound in it");
	m_File = inFile;
	m_NumFrames = file.GetNumFrames();
	m_Rate = file.GetRate();
	m_Channels = file.GetChannels();
	m_IsFlat = std::filesystem::path(inFile).stem().extension() == ".flat";
	if (SoundDevice::IsOpen()) SoundDevice::Prepare(*this);
}
