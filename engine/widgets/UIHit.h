#pragma once
#include "engine/core/Math.h"

class SceneObject;
class UICollider;

/// Finds what a finger would touch
namespace UIHit
{
	/// Finds the foremost object at a place on the screen, and the same point in the world
	SceneObject *		FindAt(const Vec2 &inPixels, Vec3 *outPlace = nullptr);
	/// Like FindAt, but controls that are smaller than a fingertip count as large as one
	SceneObject *		FindForFinger(const Vec2 &inPixels, Vec3 *outPlace = nullptr);
	/// The one of both that fits the device in use: the mouse is exact
	SceneObject *		FindTouched(const Vec2 &inPixels, Vec3 *outPlace = nullptr);
	float				GetFingertip();											///< Width of a fingertip in pixels: 7 mm on a phone of 6 inches
	/// Gives its centre in pixels. False when something covers that, or it is out of sight
	bool				FindCenter(const UICollider &inCollider, Vec2 &outPixels);
	bool				FindCenter(const SceneObject &inObject, Vec2 &outPixels);
}
