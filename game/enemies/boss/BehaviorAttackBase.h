#pragma once
#include "game/enemies/boss/PriorityBehaviorBase.h"
#include "game/perception/IBrain.h"

/// A ranged attack of the boss. It may start while the player is before the nearest attack point and in view, and is never interrupted
class BehaviorAttackBase : public PriorityBehaviorBase
{
public:
	FIELD(float, m_NextAttempt, 10);						///< Seconds from one end to the next start
	FIELD(std::vector<Ref<SceneObject>>, m_AttackPoints);	///< Each faces the arena

	bool				WantToRun() override;
	void				Run() override;
	bool				CanInterrupt() const override						{ return false; }
	void				OnFinished(bool inSuccess) override;

protected:
	static constexpr double cWindUp = 0.5;					///< Seconds

	void				OnCreated() override;
	virtual Task		StartAttack() = 0;
	Task				PlayOut(std::string inClip);
	const Vec3 &		GetLastValidPosition() const						{ return m_LastValidPosition; }

	Ref<IBrain>			m_MyBrain;
	bool				m_TargetIsCamping = false;			///< The player is before the attack point, but behind cover

private:
	bool				IsOnValidAttackPoint(const SceneObject &inPlayer);
	bool				CheckTarget();
	Task				StartAttackBase();
	Task				Aim();

	double				m_NextAttemptTime = 0;
	Vec3				m_LastValidPosition;				///< Where the player's head was last seen
	bool				m_HasSeenTarget = false;
	TaskID				m_AimingTaskID;
};
