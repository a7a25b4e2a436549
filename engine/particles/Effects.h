#pragma once
#include "engine/core/Math.h"

void				PaintEffects(const Pose &inEye);						///< Writes the quads of all particles, lines and trails, facing inEye. The frame does it while there is a display
