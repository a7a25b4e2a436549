#pragma once
#include <string>

class Texture;

/// Puts off the decoding of picture files until their pixels are needed, and then does it on all cores. A run without a display decodes none
namespace TextureQueue
{
	void				SetEnabled(bool inIsEnabled);						///< Off at first: tools read the pixels of what they load at once
	bool				IsEnabled();
	void				Add(Texture &ioTexture, const std::string &inFile);	///< It has its size already, and no pixels
	void				DecodeAll();
}
