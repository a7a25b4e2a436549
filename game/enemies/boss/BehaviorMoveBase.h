#pragma once
#include "engine/core/Clock.h"
#include "game/enemies/boss/PriorityBehaviorBase.h"

/// A behaviour that begins with a walk to one of some places. It can be interrupted only on the way there
class BehaviorMoveBase : public PriorityBehaviorBase
{
public:
	FIELD(std::vector<Ref<SceneObject>>, m_MovePositions);	///< He ends up facing as the place does
	FIELD(float, m_NextAttempt, 60);						///< Seconds from one end to the next start
	FIELD(float, m_WaitBeforeFirstAttempt, 100);

	bool				WantToRun() override								{ return Clock::Now() > m_NextAttemptTime; }
	void				Run() override;
	bool				CanInterrupt() const override						{ return m_IsMoving; }
	void				Interrupt() override;
	void				OnFinished(bool inSuccess) override;

	Task				StartMove(Ref<SceneObject> inTarget);				///< Ends with the walk, which takes the place of an earlier one
	void				StopMove();											///< The walk fails, though his body goes on to its target
	bool				WasMoveSuccessful() const							{ return m_Success; }

	/// Of equally distant ones the first. None, and an error, when there are none
	static SceneObject *GetNearestTransformFrom(const SceneObject &inMainObject, const std::vector<Ref<SceneObject>> &inObjects);

protected:
	void				OnCreated() override;
	virtual SceneObject *ChooseTarget()										{ return GetFarthestTargetFromPlayer(); }
	virtual Task		OnArrived()											{ co_return; }
	SceneObject *		GetNearestTargetFromPlayer() const;
	SceneObject *		GetFarthestTargetFromPlayer() const;

private:
	Task				Work();

	double				m_NextAttemptTime = 0;
	int					m_MoveID = 0;						///< Only the newest walk may report
	bool				m_IsMoving = false;
	bool				m_Success = false;					///< Of the last walk
};

/// Walks to the place that is nearest to the player
class BehaviorMoveToBetterPosition : public BehaviorMoveBase
{
public:
	int					GetPriority() const override						{ return 999; }

private:
	SceneObject *		ChooseTarget() override								{ return GetNearestTargetFromPlayer(); }
};
