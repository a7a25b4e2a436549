#pragma once
#include "game/enemies/movement/AIController.h"

/// The locomotion of zombies, who come in crowds. A trigger at each side shoves them away from what is beside them.
/// Of two that run into each other, the one with the shorter way left goes first, so a doorway never stays jammed
class ZombieController : public AIController
{
public:
	FIELD(float, m_PushSpeed, 0.2f);										///< Metres a second, for each thing at its side
	FIELD(float, m_JostleSpeed, 0.8f);										///< Metres a second at which it shoves another aside, or steps round one

private:
	void				OnCreated() override;
	void				OnControllerTouched(const ControllerTouch &inTouch) override;
	void				AddDetector(SceneObject &inAnchor, const Vec3 &inSide);
	bool				HoldsItsPlace() const;								///< It is busy, and others must walk round it
	Vec3				GetWayAround(const Vec3 &inAway);

	float				m_StepSide = 1;										///< 1 or -1: the way round that it has chosen
	double				m_KeepsSideUntil = 0;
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
