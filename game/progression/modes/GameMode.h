#pragma once
#include "engine/core/Enum.h"

/// What a mission's summary sums up
ENUM(GameMode, STORY, SURVIVAL, DAILY, BIOHAZARD)
