#pragma once
#include "engine/core/World.h"

/// Sets off the effect that a dead zombie's weapon carries, switched off, below its body. The effect outlasts the body
inline void ExplodeWeapon(SceneObject *ioExplosion, const Vec3 &inPosition)
{
	static constexpr double cEffectTime = 5;
	if (ioExplosion == nullptr) return;
	ioExplosion->SetParent(nullptr);
	ioExplosion->SetPosition(inPosition);
	ioExplosion->SetActive(true);
	World::Destroy(*ioExplosion, cEffectTime);
}
