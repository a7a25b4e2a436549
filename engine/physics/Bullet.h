#pragma once
#include "engine/core/Math.h"
#include <btBulletDynamicsCommon.h>
#include <BulletCollision/CollisionShapes/btTriangleShape.h>

// Only engine/physics and its benchmarks may include this file: Bullet's headers add a second to the compile time of each .cpp file

inline btVector3		ToBullet(const Vec3 &inV)							{ return { inV.x, inV.y, inV.z }; }
inline btQuaternion		ToBullet(const Quat &inQ)							{ return { inQ.x, inQ.y, inQ.z, inQ.w }; }
/// Leaves out the scale, which Bullet's transforms don't have
inline btTransform		ToBullet(const Pose &inPose)						{ return btTransform(ToBullet(inPose.m_Rotation), ToBullet(inPose.m_Position)); }
inline Vec3				FromBullet(const btVector3 &inV)					{ return { inV.x(), inV.y(), inV.z() }; }
inline Quat				FromBullet(const btQuaternion &inQ)					{ return { inQ.x(), inQ.y(), inQ.z(), inQ.w() }; }

/// The axis-aligned box around a shape
inline btDbvtVolume		GetBox(const btCollisionShape &inShape, const btTransform &inPose)
{
	btVector3 min, max;
	inShape.getAabb(inPose, min, max);
	return btDbvtVolume::FromMM(min, max);
}
