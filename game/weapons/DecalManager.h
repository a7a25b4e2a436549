#pragma once
#include "engine/physics/PhysicsWorld.h"

class Renderer;

/// Blood, holes and burns on what was hit
class DecalManager
{
public:
	CLASS_ENUM(DecalType, Blood)

	static bool			CreateDecal(DecalType, const RayHit &, const Vec3 &, float, const Renderer &)	{ return false; }	///< True when one was placed: no level has any yet
};
