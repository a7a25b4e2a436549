#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/enemies/spawning/EmitterRespawnerBase.h"

/// Spawns only while its object is on, and walls or shut doors hide all of the enemy from the player
class HiddenRespawnPoint : public ZombieEmitterRespawner
{
	bool				CanEmit(const SceneObject &inSourceObject, float &outDist2) const override;
	bool				IsSeenFrom(const Vec3 &inEyes) const;
};

COMPONENT(HiddenRespawnPoint);

bool HiddenRespawnPoint::CanEmit(const SceneObject &inSourceObject, float &outDist2) const
{
	static constexpr Vec3 cEyes{ 0, 1.6f, 0 };
	return ZombieEmitterRespawner::CanEmit(inSourceObject, outDist2) && GetObject().IsActive() && !IsSeenFrom(inSourceObject.GetPosition() + cEyes);
}

bool HiddenRespawnPoint::IsSeenFrom(const Vec3 &inEyes) const
{
	static constexpr float cShoulder = 0.35f, cHeights[] = { 1.9f, 1.2f, 0.5f };	// Metres. A crate hides only the legs, a beam only the head
	static constexpr uint32_t cHides = Physics::LayerMask::WallsAndDoors | Physics::LayerMask::Surfaces;
	const Vec3 feet = GetObject().GetPosition(), side = cUp.Cross(feet - inEyes).GetNormalized() * cShoulder;
	for (const float height : cHeights)
		for (const float across : { -1, 0, 1 })
		{
			RayHit hit;
			if (!PhysicsWorld::Line(inEyes, feet + cUp * height + side * across, cHides, hit)) return true;
		}
	return false;
}
