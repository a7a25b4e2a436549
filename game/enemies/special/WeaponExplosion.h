#pragma once
#include "engine/core/World.h"

/// Starts the effect of a dead zombie's weapon. It is a child of the body, switched off until then, and lasts longer than the body
inline void ExplodeWeapon(SceneObject *ioExplosion, const Vec3 &inPosition)
{
	static constexpr double cEffectTime = 5;
	if (ioExplosion == nullptr) return;
	ioExplosion->SetParent(nullptr);
	ioExplosion->SetPosition(inPosition);
	ioExplosion->SetActive(true);
	World::Destroy(*ioExplosion, cEffectTime);
}
