#pragma once
#include "game/core/saves/SlotManager.h"

/// Builds with other save keys can't read each other's progress. It stays in the store, under names of its own, until such a build starts again
namespace OtherBuilds
{
	/// Sets aside what this pass phrase can't decipher, with all that belongs to it, and brings back what it can
	void				Exchange(std::string_view inPassPhrase = SlotManager::PWSD);
	bool				IsForeign(const std::string &inKey, std::string_view inStored);	///< False for what is set aside: it is in nobody's way
}
