#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

/// Unpacks a sound file from anywhere on
class SoundFile
{
public:
	explicit			SoundFile(const std::string &inFile);				///< Throws the reason when it can't be read
						~SoundFile();
	int64_t				GetNumFrames() const;
	int					GetChannels() const;
	int					GetRate() const;
	std::string			GetComment() const;

	void				GoTo(int64_t inFrame);
	const std::vector<int16_t> &Read(int64_t inFrames, bool inIsLooped = false);	///< Fewer at the end, unless it begins anew there

private:
	struct Handle;
	std::unique_ptr<Handle> m_Handle;
	std::vector<float>	m_Raw;
	std::vector<int16_t> m_Samples;
};
