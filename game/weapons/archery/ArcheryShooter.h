#pragma once
#include "game/weapons/shooting/ActingShooter.h"

/// Base of bow and crossbow, which shoot one missile at a time. Enemies don't hear their shots
class ArcheryShooter : public ActingShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;	///< Always returns false: this call only tells the task Act to shoot
	int					Reload(int inRounds) override;						///< Works only while the weapon is empty
	void				StopAnimations() override;

protected:
	AnimationState *	GetLastClip() const override						{ return m_AnimationShoot.Get(); }
	void				NotifyHearManager(fp_FPSPlayer &) override			{ }
	virtual bool		IsEmpty() const = 0;								///< True in the state in which a reload can start
	virtual bool		HasJustShot() const = 0;							///< True while the weapon is in the state that follows a shot

	/// Starts to load a missile if none is loaded. Returns false when that isn't possible now
	bool				Load();
	void				Play(AnimationState *ioState);						///< Plays an animation from its beginning, and stops all others
	void				ShowEndOf(AnimationState *ioState);
	static bool			HasEnded(const AnimationState *inState, float inPart = 1)
	{
		return inState == nullptr || !inState->m_IsEnabled || inState->GetNormalizedTime() >= inPart;
	}
	void				PlaySound(const Res<AudioClip> &inSound);			///< Stops the weapon's present sound, and plays this one
	void				PreventFiringDuring(const AnimationState *inState);
	bool				Shoot();											///< Returns false if no shot was possible. The weapon tries again in the next frame
	/// True when the animation of the last shot has nearly ended, so the weapon can be loaded
	bool				IsOverShot() const;
	void				StopAiming();
	static void			TellZoom(bool inIsZoomed);							///< Tells the inventory whether the player aims

private:
	double				m_NextCheck = 0;									///< Game time until which no other reload is tried
};
