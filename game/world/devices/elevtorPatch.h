#pragma once
#include "engine/core/SceneObject.h"
#include "engine/core/Task.h"

class UseButtonUpdater;
struct CustomEvent;

/// Carries a lift's platform between two marks, at an even speed and in a fixed time
class LiftMover : public Component
{
public:
	CLASS_ENUM(currPos, UP, DOWN)
	CLASS_ENUM(LiftType, UPPER, LOWER, INSIDE)								///< Where a call sends it: up, down, or to the other end

	FIELD(Ref<SceneObject>, target);
	FIELD(Ref<SceneObject>, up);											///< Their local positions are the ends of the way
	FIELD(Ref<SceneObject>, down);
	FIELD(currPos, pos);													///< Changes when a move has ended
	FIELD(LiftType, mType);

	virtual void		patchFunc() = 0;									///< Calls it
	void				CustomEvent(const ::CustomEvent &inEvent);			///< "MESSAGE_ONESHOT" calls it, too
	bool				IsMoving() const									{ return m_Move.IsRunning(); }

protected:
	void				StartMove(float inSeconds);							///< Refused while it moves
	virtual void		OnMoving()											{ }
	virtual void		OnArrived()											{ }

private:
	Task				Move(float inSeconds);

	TaskID				m_Move;
};

/// Up and down
class elevtorPatch final : public LiftMover
{
public:
	FIELD(Ref<UseButtonUpdater>, useBtn);									///< If there is one, it moves only while that is green
	FIELD(float, m_TravelTime, 2.5f);
	FIELD(Ref<SceneObject>, m_CallZone);									///< At the lower station: active while the platform is up, so that it can be called back

	void				patchFunc() override;

private:
	void				OnArrived() override								{ if (m_CallZone) m_CallZone->SetActive(pos == currPos::UP); }
};

/// Sideways. Blockers keep its riders on it, and others from stepping into the gap
class elevtorPatchHoriz final : public LiftMover
{
public:
	FIELD(Ref<SceneObject>, insideCol1);									///< On the platform; it stays active at "up"
	FIELD(Ref<SceneObject>, insideCol2);									///< The same at "down"
	FIELD(Ref<SceneObject>, Downcol);										///< At the stations: active while the platform is at the other one
	FIELD(Ref<SceneObject>, Upcol);
	FIELD(float, m_TravelTime, 3);

	void				patchFunc() override;

private:
	void				OnMoving() override;
	void				OnArrived() override;
};
