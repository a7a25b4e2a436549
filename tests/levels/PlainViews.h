#pragma once
#include "engine/core/Math.h"
#include <string>
#include <vector>

/// Finds things without a picture on them that fill most of a player's view when he stands before them. inGround: where he can stand. One line for each
std::vector<std::string> FindPlainViews(const std::vector<Vec3> &inGround);
