#pragma once
#include "game/enemies/movement/AIController.h"

/// Moves zombies, who come in crowds. A trigger at each side pushes them away from what is beside them.
/// When two run into each other, the one with the shorter way left goes first, so that doorways don't jam
class ZombieController : public AIController
{
public:
	FIELD(float, m_PushSpeed, 0.2f);										///< Metres a second by which each thing at its side pushes it away
	FIELD(float, m_JostleSpeed, 0.8f);										///< Metres a second at which it pushes another zombie aside, or walks round one

private:
	void				OnCreated() override;
	void				OnControllerTouched(const ControllerTouch &inTouch) override;
	void				AddDetector(SceneObject &inAnchor, const Vec3 &inSide);
	bool				HoldsItsPlace() const;								///< It is busy, so others must walk round it
	Vec3				GetWayAround(const Vec3 &inAway);

	float				m_StepSide = 1;										///< 1 or -1: the side on which it passes another zombie
	double				m_KeepsSideUntil = 0;
};

/// Pushes its zombie along its own forward axis while something is inside its trigger
class CollisionDetector final : public Component
{
public:
	Ref<AIController>	Controller;
	float				SpeedMultiplier = 0;

private:
	void				OnInside(const Contact &) override;
};
