#pragma once
#include "game/weapons/shooting/fp_Bullet.h"

/// Base of arrows and bolts. They drop as they fly, stay in what they hit, and move with it
class StickingMissile : public fp_Bullet
{
public:
	void				DisposeImmediately()								{ m_IsDue = true; }	///< Ends its waiting
	void				ReturnThisToPool() override;						///< From wherever it hangs

protected:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				HandleHit(const Vec3 &inDirection, const RayHit &inHit) override;
	void				HandleDestroyAfterHit() override;
	virtual void		OnLaunched()										{ }	///< Each time it is sent off
	virtual void		OnTargetGone()										{ }	///< The hit has broken what it would hang on
	virtual Task		EndStuck() = 0;										///< What it does where it sticks. It finishes with TryDestroy
	Task				WaitStuck(float inSeconds);							///< Or until somebody ends it
	static bool			IsCarried(const RayHit &inHit);						///< Not by the level itself

private:
	Task				Drop();
	Task				GoHome();

	Ref<SceneObject>	m_OriginalParent;									///< Where it lives between uses
	TaskID				m_RotationTaskID;
	bool				m_IsDue = false;
};
