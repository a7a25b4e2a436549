#pragma once
#include "engine/core/Math.h"

/// What the player notices of an enemy who appears or vanishes. Places are those of the enemy's feet
class PlayerView
{
public:
	static bool			IsExposed(const Vec3 &inEyes, const Vec3 &inPlace);	///< False when walls or shut doors hide all of him
	static bool			Shows(const Vec3 &inPlace);							///< Some part of him is in the picture
	static bool			IsInLineOfFire(const Vec3 &inPlace);				///< The player could hit him from where he stands, whichever way he looks
	static bool			IsNoticed(const Vec3 &inPlace);						///< He would be seen, or stand at the player's elbow
};
