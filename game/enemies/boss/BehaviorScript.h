#pragma once
#include "engine/animation/Animation.h"
#include "engine/core/Task.h"
#include <functional>

class AIController;

/// Carries out orders to walk, look and play clips: those of the boss's behaviours, and those of a level's script.
/// A new walk or timed look takes the place of the last one, whose callback then never comes
class BehaviorScript : public Component
{
public:
	using OnMoveFinishedDelegate = std::function<void ()>;

	void				SetNewTargetTransform(const SceneObject &inTransform, OnMoveFinishedDelegate inDelegate);	///< To where it is now, to face as it does
	void				SetNewTargetVector(const Vec3 &inVector, OnMoveFinishedDelegate inDelegate);
	void				UpdateTargetVector(const Vec3 &inVector);			///< The walk under way ends there instead
	void				StopMove(bool inStopController);					///< Without stopping the controller he walks on, but nobody is told
	void				StopLook()											{ m_OrderTaskID.Stop(); }
	void				LookAt(const Vec3 &inLookAt);						///< He stands still for it
	void				LookAt(SceneObject &inLookAt, float inDuration);

	float				PlayAnim(const std::string &inAnimName, float inCrossFade, int inLayer, EWrapMode inWrapMode);	///< Its length; 0 when it is missing
	void				StopAnim(const std::string &inAnimName, float inCrossFade);

private:
	void				OnCreated() override;
	void				AllowMoving(bool inIsAllowed);
	Task				CheckMoveFinished(OnMoveFinishedDelegate inDelegate);
	Task				KeepLookingAt(Ref<SceneObject> inLookAt, float inDuration);
	Task				StopAnimationDelayed(std::string inAnimName, float inDelay);

	Ref<AIController>	m_AIController;
	Ref<Animation>		m_Animation;
	Vec3				m_TargetDir;										///< Where he faces at the end of the walk
	TaskID				m_OrderTaskID;
};
