#pragma once
#include "engine/core/World.h"

/// Starts the explosion of a dead zombie's weapon. The effect is an inactive child of the body until then, and may last longer than the body
inline void ExplodeWeapon(SceneObject *ioExplosion, const Vec3 &inPosition)
{
	static constexpr double cEffectTime = 5;
	if (ioExplosion == nullptr) return;
	ioExplosion->SetParent(nullptr);
	ioExplosion->SetPosition(inPosition);
	ioExplosion->SetActive(true);
	World::Destroy(*ioExplosion, cEffectTime);
}
