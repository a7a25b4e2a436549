#pragma once
#include "engine/harness/Rehearsal.h"

/// Plays a script several times in one running game, and deletes all saved data between these times. Draws only some frames. Prints each scene's peak of
/// memory. Returns the problem, if there is one: a failed step, a peak above the limit, or a tenth more memory than after the first time
std::string PlayAndWatchMemory(const std::string &inScene, Rehearsal::Settings inSettings, const std::string &inScript, const std::string &inName, int inTimes);
