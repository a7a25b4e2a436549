#pragma once
#include <cstdint>
#include <string>

/// What a sound file says about itself
struct SoundHeader
{
	static SoundHeader	Read(const std::string &inFile);					///< Throws the reason when it can't be read

	int64_t				m_NumFrames = 0;
	int					m_Rate = 0;
	int					m_Channels = 0;
};
