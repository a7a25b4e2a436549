#pragma once
#include "engine/core/Event.h"

class AIController;

/// Steers an enemy along a path: each physics step it asks the AIController beside it for a velocity and a direction
class AIAgent : public Component
{
public:
	FIELD(float, m_PickNextWaypointDistance, 2);							///< A corner closer than this counts as passed
	FIELD(float, m_ForwardLook, 1);											///< How far ahead on the path the point lies to which it steers
	FIELD(float, m_SlowdownDistance, 0.6f);
	FIELD(float, m_EndReachedDistance, 0.2f);
	FIELD(bool, m_ClosestOnPathCheck, true);								///< Skips corners that it has passed while a path was searched
	FIELD(float, m_MaxSpeed, 1);											///< Set by the controller
	FIELD(float, m_MinMoveScale, 0.05f);									///< Share of its speed that it keeps while it faces away from the path

	bool				CanMove = false;
	Event<void ()>		OnTargetReachedEvent;								///< Once for each path

	void				SetTargetVector(const Vec3 &inTarget);
	bool				TargetReached() const								{ return m_TargetReached; }
	void				HoldBack(float inSeconds);							///< Slows down for some seconds, to let another enemy pass
	void				Detour(const Vec3 &inDirection, float inSeconds);	///< Leaves its path for some seconds, to get round another enemy
	virtual Vec3		GetFeetPosition() const;
	virtual Vec3		CalculateVelocity(const Vec3 &inCurrentPosition) = 0;
	virtual float		GetRemainingDistance() const = 0;					///< Distance along its path; infinite without one
	virtual bool		IsShutOut() const = 0;								///< Its path ends far from the target, which it can't reach
	virtual void		InvalidatePath() = 0;
	virtual void		SearchPath() = 0;

protected:
	void				OnCreated() override;
	void				OnPhysicsStep() override;
	virtual void		OnTargetReached()									{ OnTargetReachedEvent.Raise(); }
	Vec3				CalculateTargetPoint(const Vec3 &inPosition, Vec3 inFrom, Vec3 inTo) const;	///< The point to steer at on one leg of the path

	Ref<AIController>	m_AIController;
	Vec3				m_TargetVector;
	Vec3				m_TargetDirection;									///< From its feet to the point to which it steers, without height
	int					m_CurrentWaypointIndex = 0;
	bool				m_TargetReached = false;

	double				m_HeldBackUntil = 0;
	double				m_DetourUntil = 0;
	Vec3				m_DetourDirection;

private:
	void				StepAsideIfStuck(const Vec3 &inVelocity);

	Vec3				m_StuckAt;
	float				m_StuckFor = 0;										///< Seconds in which it has walked without getting anywhere
	float				m_StepSide = 1;
};
