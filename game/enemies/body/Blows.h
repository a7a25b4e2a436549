#pragma once
#include "engine/core/SceneObject.h"

namespace Blows
{
	/// Heights of blows, in metres above the attacker's feet. Only a standing attacker strikes at cHigh, over a crate of 1.1 m
	static constexpr float cHigh = 1.16f, cLow = 0.3f;
	/// Cosine of about 11 degrees. An attacker that faces its target within this angle stops turning and strikes straight at it. With a larger angle, blows
	/// would follow a player who steps aside
	static constexpr float cFacesWell = 0.98f;

	/// Returns the point at which a blow aims: inHeight above the target's feet, but no higher than the target's chest
	Vec3	GetAim(const SceneObject &inTarget, float inHeight);
}
