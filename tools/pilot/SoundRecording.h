#pragma once
#include <memory>
#include <string>

/// What the game's mixer plays, frame by frame, in a file
class SoundRecording
{
public:
	explicit			SoundRecording(const std::string &inFile);			///< .wav, .flac or .ogg. Opens the mixer, without a device; throws when it can't
						~SoundRecording();
	void				Add(float inSeconds);								///< Of the frame that has just been

private:
	struct File;
	std::unique_ptr<File> m_File;
};
