#pragma once
#include "engine/light/RoomLight.h"

/// Keeps the light of each zone in a file. The file's name is a mark: a hash of everything that the light was baked from. Any thread may call Find and Keep
namespace LightCache
{
	void				SetFolders(std::vector<std::string> inFolders);
	bool				Find(uint64_t inMark, std::vector<RoomLight> &outLight);
	bool				Keep(uint64_t inMark, const std::vector<RoomLight> &inLight);	///< Returns false when there are folders, but none takes the file
	void				RemoveOldFiles();									///< When there are too many files, removes those used longest ago
}
