#pragma once
#include <memory>
#include <string>

/// Records the output of the game's mixer, frame by frame, into a file
class SoundRecording
{
public:
	/// The file can be a .wav, .flac or .ogg. Opens the mixer without a device. Throws when that fails
	explicit			SoundRecording(const std::string &inFile);
						~SoundRecording();
	void				Add(float inSeconds);								///< Adds the sound of the last frame

private:
	struct File;
	std::unique_ptr<File> m_File;
};
