#pragma once
#include "engine/harness/Rehearsal.h"

/// Plays a script several times in one running game, with a new store each time, and draws some frames. Prints each scene's peak of memory.
/// Returns the problem, if there is one: a failed step, a peak above the limit, or at the end a tenth more memory than after the first time
std::string PlayAndWatchMemory(const std::string &inScene, Rehearsal::Settings inSettings, const std::string &inScript, const std::string &inName, int inTimes);
