#pragma once
#include "game/weapons/shooting/ActingShooter.h"

/// Base of bow and crossbow. They shoot one missile at a time and go from state to state as their clips end; nobody hears the shot
class ArcheryShooter : public ActingShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;	///< Always false: its task shoots
	int					Reload(int inRounds) override;						///< Only while it is empty
	void				StopAnimations() override;

protected:
	void				NotifyHearManager(fp_FPSPlayer &) override			{ }
	virtual bool		IsEmpty() const = 0;								///< In the state in which it reloads
	virtual bool		HasJustShot() const = 0;							///< In the one after a shot

	bool				Load();												///< A missile is in the clip, or on its way there
	void				Play(AnimationState *ioState);						///< From its beginning; all others stop
	void				ShowEndOf(AnimationState *ioState);
	static bool			HasEnded(const AnimationState *inState, float inPart = 1)	{ return inState == nullptr || !inState->m_IsEnabled || inState->GetNormalizedTime() >= inPart; }
	void				PlaySound(const Res<AudioClip> &inSound);			///< In place of the one before
	void				PreventFiringDuring(const AnimationState *inState);
	bool				Shoot();											///< False when it couldn't: it is tried again in the next frame
	bool				IsOverShot() const;									///< It can be loaded again
	void				StopAiming();
	static void			TellZoom(bool inIsZoomed);							///< To the sight

private:
	double				m_NextCheck = 0;									///< Game time: earlier it doesn't look for missiles again
};
