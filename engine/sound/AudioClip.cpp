#include "engine/sound/AudioClip.h"
#include "engine/sound/ClipBuffer.h"
#include "engine/sound/SoundDevice.h"
#include "engine/sound/SoundHeader.h"
#include <filesystem>
#include <stdexcept>

RESOURCE(AudioClip, "ogg wav flac");

void AudioClip::Load(const std::string &inFile)
{
	const SoundHeader header = SoundHeader::Read(inFile);
	if (header.m_Channels > 2) throw std::runtime_error("more than 2 channels");
	if (header.m_NumFrames <= 0) throw std::runtime_error("no sound in it");
	m_File = inFile;
	m_NumFrames = header.m_NumFrames;
	m_Rate = header.m_Rate;
	m_Channels = header.m_Channels;
	m_IsFlat = std::filesystem::path(inFile).stem().extension() == ".flat";
	if (SoundDevice::IsOpen() && !IsLong()) ClipBuffer::Queue(*this);
}
