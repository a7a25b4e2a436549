#pragma once
#include "engine/core/Resource.h"

class ClipBuffer;

/// A sound file. The stand-in for a missing one is silent and 0 s long.
/// Short ones are unpacked soon after they are loaded, if there is a device; long ones while they are played
class AudioClip final : public Resource
{
public:
	RESOURCE_CLASS(AudioClip);
	void				Load(const std::string &inFile) override;			///< A name that ends in ".flat" is heard the same everywhere
	float				GetLength() const									{ return float(m_NumFrames) / float(m_Rate); }	///< Seconds
	bool				IsLong() const										{ return GetLength() > 3; }			///< Most spoken lines are, and each is heard once

	std::string			m_File;
	int64_t				m_NumFrames = 0;									///< A sample for each channel
	int					m_Rate = 48000, m_Channels = 1;
	bool				m_IsFlat = false;

private:
	friend class ClipBuffer;

	std::shared_ptr<ClipBuffer> m_Buffer;
};
