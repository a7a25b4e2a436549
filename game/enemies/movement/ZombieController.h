#pragma once
#include "game/enemies/movement/AIController.h"

/// The locomotion of zombies: a trigger at each side shoves them past each other and past obstacles
class ZombieController : public AIController
{
public:
	FIELD(float, m_PushSpeed, 0.2f);										///< Metres a second, for each thing at its side

private:
	void				OnCreated() override;
	void				AddDetector(SceneObject &inAnchor, const Vec3 &inSide);
};

/// Shoves its zombie along its own forward axis while something is inside its trigger
class CollisionDetector final : public Component
{
public:
	Ref<AIController>	Controller;
	float				SpeedMultiplier = 0;

private:
	void				OnInside(const Contact &) override;
};
