#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/enemies/spawning/EmitterRespawnerBase.h"

/// Spawns only while its object is on and a wall or a shut door hides it from the player
class HiddenRespawnPoint : public ZombieEmitterRespawner
{
	bool				CanEmit(const SceneObject &inSourceObject, float &outDist2) const override;
};

COMPONENT(HiddenRespawnPoint);

bool HiddenRespawnPoint::CanEmit(const SceneObject &inSourceObject, float &outDist2) const
{
	static constexpr Vec3 cEyes{ 0, 1.6f, 0 };
	if (!ZombieEmitterRespawner::CanEmit(inSourceObject, outDist2) || !GetObject().IsActive()) return false;
	RayHit hit;
	return PhysicsWorld::Line(inSourceObject.GetPosition() + cEyes, GetObject().GetPosition() + cEyes, Physics::LayerMask::WallsAndDoors, hit);
}
