#pragma once
#include "engine/physics/Bullet.h"
#include "engine/physics/Collider.h"
#include <memory>

using ShapePtr = std::shared_ptr<btCollisionShape>;

namespace ColliderShapes
{
	/// Returns null for a collider that needs triangles and has none. Colliders with the same mesh and scale share their shape
	ShapePtr			Make(Collider &inCollider, const Vec3 &inScale, bool inMustBeConvex);
	void				Forget(Collider &inCollider);						///< Drops the cached shape, since the mesh may have changed
	void				DropUnused();
}
