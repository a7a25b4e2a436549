#pragma once
#include <cstdint>
#include <memory>
#include <string>

/// The length and the format of a sound file
struct SoundHeader
{
	static SoundHeader	Read(const std::shared_ptr<const std::string> &inPacked);	///< Throws the reason when the sound can't be read

	int64_t				m_NumFrames = 0;
	int					m_Rate = 0;
	int					m_Channels = 0;
};
