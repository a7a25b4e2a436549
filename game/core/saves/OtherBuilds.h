#pragma once
#include "game/core/saves/SlotManager.h"

/// Builds with different save keys can't read each other's progress. Progress of another build stays in the preference store, under other names, until that
/// build starts
namespace OtherBuilds
{
	/// If the progress in use belongs to another build, sets it aside, and brings back the progress that this pass phrase can decipher. If the pass phrase can
	/// decipher some of the values in use, only the others are set aside
	void				Exchange(std::string_view inPassPhrase = SlotManager::PWSD);
	bool				IsForeign(const std::string &inKey, std::string_view inStored);	///< True if another build saved this value, and it isn't set aside yet
}
