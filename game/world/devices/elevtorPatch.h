#pragma once
#include "engine/core/SceneObject.h"
#include "engine/core/Task.h"

class UseButtonUpdater;
struct CustomEvent;

/// Moves a lift's platform between two marks, at an even speed and in a fixed time
class LiftMover : public Component
{
public:
	CLASS_ENUM(currPos, UP, DOWN)
	CLASS_ENUM(LiftType, UPPER, LOWER, INSIDE)								///< The direction in which a call sends it: up, down, or to the other end

	FIELD(Ref<SceneObject>, target);
	FIELD(Ref<SceneObject>, up);											///< The local positions of up and down are the ends of the way
	FIELD(Ref<SceneObject>, down);
	FIELD(currPos, pos);													///< Changes at the end of a movement
	FIELD(LiftType, mType);

	virtual void		patchFunc() = 0;									///< Calls the lift
	void				CustomEvent(const ::CustomEvent &inEvent);			///< "MESSAGE_ONESHOT" also calls the lift
	bool				IsMoving() const									{ return m_Move.IsRunning(); }

protected:
	void				StartMove(float inSeconds);							///< Does nothing while it moves
	virtual void		OnMoving()											{ }
	virtual void		OnArrived()											{ }

private:
	Task				Move(float inSeconds);

	TaskID				m_Move;
};

/// A lift that moves up and down
class elevtorPatch final : public LiftMover
{
public:
	FIELD(Ref<UseButtonUpdater>, useBtn);									///< If set, the lift moves only while this button is green
	FIELD(float, m_TravelTime, 2.5f);
	/// At the lower station: active while the platform is up, so that it can be called back
	FIELD(Ref<SceneObject>, m_CallZone);

	void				patchFunc() override;

private:
	void				OnArrived() override								{ if (m_CallZone) m_CallZone->SetActive(pos == currPos::UP); }
};

/// A lift that moves sideways. Blockers keep riders on it, and others out of the gap
class elevtorPatchHoriz final : public LiftMover
{
public:
	FIELD(Ref<SceneObject>, insideCol1);									///< A blocker on the platform that stays active at "up"
	FIELD(Ref<SceneObject>, insideCol2);									///< A blocker on the platform that stays active at "down"
	FIELD(Ref<SceneObject>, Downcol);								///< Blockers at the stations. They are active while the platform is at the other station
	FIELD(Ref<SceneObject>, Upcol);
	FIELD(float, m_TravelTime, 3);

	void				patchFunc() override;

private:
	void				OnMoving() override;
	void				OnArrived() override;
};
