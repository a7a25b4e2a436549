#pragma once
#include "engine/core/Math.h"

/// What several parts of the first-person rig need
class fp_Utility
{
public:
	static float		GetNumber(float inValue)							{ return std::isnan(inValue)? 0 : inValue; }	///< 0 for what isn't one
	static Vec3			SmoothRandomCentered(float inSpeed);				///< Wanders around zero in game time, up to half a unit to each side. At speed 1 it turns back some six times a second
};
