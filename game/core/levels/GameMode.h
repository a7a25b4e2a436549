#pragma once
#include "engine/core/Enum.h"

/// The kinds of missions, which have different summaries
ENUM(GameMode, STORY, SURVIVAL, DAILY, BIOHAZARD)
