#pragma once
#include <set>

class Texture;

/// Picture files are decoded only when their pixels are needed, and then on all cores. A run without a display decodes none
namespace TextureQueue
{
	void				MarkPending();										///< A texture was loaded: it has its size, and no pixels yet
	void				Decode(const std::set<Texture *> &inTextures);		///< Call it before reading the pixels of loaded textures
	void				UploadAll();										///< Before drawing: hands them to the graphics card and frees their pixels
}
