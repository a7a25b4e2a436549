#pragma once
#include "engine/harness/Rehearsal.h"

/// Plays a script several times in one running game, with a new store each time, and draws now and then. Prints each scene's peak of memory.
/// Returns what went wrong: a step that failed, a peak over the limit, or memory at the end more than a tenth above the first time's
std::string PlayAndWatchMemory(const std::string &inScene, Rehearsal::Settings inSettings, const std::string &inScript, const std::string &inName, int inTimes);
