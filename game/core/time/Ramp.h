#pragma once
#include "engine/core/Task.h"
#include <functional>

/// A value that changes evenly while a task waits for it, and no longer than that task lives:
/// co_await Ramp(0.3f, [this](float inPart) { m_Light->m_Intensity = 5 * (1 - inPart); });
/// inSet gets 0 at once, then more each frame, and 1 at last. Game time
Task Ramp(float inSeconds, std::function<void (float inPart)> inSet);
