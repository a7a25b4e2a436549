#pragma once
#include "engine/core/Math.h"

class SceneObject;
class UICollider;

/// Finds what a finger would touch
namespace UIHit
{
	SceneObject *		FindAt(const Vec2 &inPixels, Vec3 *outPlace = nullptr);	///< The foremost one, and the same point in the world
	SceneObject *		FindForFinger(const Vec2 &inPixels, Vec3 *outPlace = nullptr);	///< A control that is smaller than a fingertip is as large as one
	float				GetFingertip();											///< In pixels: 7 mm on a phone of 6 inches
	bool				FindCenter(const UICollider &inCollider, Vec2 &outPixels);	///< False when something covers its middle, or it is out of sight
	bool				FindCenter(const SceneObject &inObject, Vec2 &outPixels);
}
