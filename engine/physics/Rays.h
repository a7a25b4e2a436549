#pragma once
#include "engine/physics/Bullet.h"

/// Looks for the nearest surface that it enters. What it starts inside of is not hit
struct Ray
{
						Ray(const btVector3 &inFrom, const btVector3 &inDirection, float inLength);	///< The direction has length 1
	bool				Cast(const btCollisionShape &inShape, const btTransform &inPose);	///< True when this shape is nearer than all before; the ray then ends there
	bool				Hit(float inDistance, const btVector3 &inNormal);
	float				GetEntry(const btDbvtVolume &inBox) const;			///< Where it comes in, or cMisses

	static constexpr float cMisses = 1e30f;

	btVector3			m_From, m_Direction, m_Inverse{ 0, 0, 0 };
	btVector3			m_Normal{ 0, 0, 0 };								///< Of the nearest hit
	float				m_Length;											///< Up to the nearest hit
};
