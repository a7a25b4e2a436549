#pragma once
#include "engine/core/Math.h"

/// Writes the quads of all shadows, and those of all particles, lines and trails, which face inEye. Runs in each frame while there is a display
void				PaintEffects(const Pose &inEye);
