#pragma once
#include "engine/core/Resource.h"

/// A sound file. The stand-in for a missing one is silent and 0 s long
class AudioClip final : public Resource
{
public:
	RESOURCE_CLASS(AudioClip);
	void				Load(const std::string &inFile) override;			///< A name that ends in ".flat" is heard the same everywhere
	float				GetLength() const									{ return m_Rate > 0? float(m_Samples.size()) / m_Channels / m_Rate : 0; }	///< Seconds

	std::vector<int16_t> m_Samples;
	int					m_Rate = 0, m_Channels = 1;
	bool				m_IsFlat = false;

private:
	friend class SoundDevice;

	std::shared_ptr<void> m_Buffer;											///< What the device made of it; none before it is first heard
};
