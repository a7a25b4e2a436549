#pragma once
#include "engine/core/SceneObject.h"

namespace Blows
{
	/// Metres above the feet of who strikes. Only who stands strikes high, and just over crates
	static constexpr float cHigh = 1.16f, cLow = 0.3f;
	/// Cosine of 11 degrees. Who faces his target so well doesn't turn any farther, and strikes straight at it. At a blow's reach that is within
	/// the player's width, so a step aside still dodges
	static constexpr float cFacesWell = 0.98f;

	/// Where such a blow goes: up and down stairs, and lower when the target crouches
	Vec3	GetAim(const SceneObject &inTarget, float inHeight);
}
