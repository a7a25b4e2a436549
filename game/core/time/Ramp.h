#pragma once
#include "engine/core/Task.h"
#include <functional>

/// Changes a value evenly over game time: calls inSet with 0, then with a higher number in each frame, and with 1 at the end. It also ends when the task that
/// waits for it is stopped. An example: co_await Ramp(0.3f, [this](float inPart) { m_Light->m_Intensity = 5 * (1 - inPart); });
Task Ramp(float inSeconds, std::function<void (float inPart)> inSet);
