#pragma once
#include "game/weapons/shooting/ActingShooter.h"

/// Base of what leaves his hand whole: grenades and mines. Then he takes up another weapon
class ExplosiveShooter : public ActingShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;
	int					Reload(int) override								{ return 0; }
	void				StopAnimations() override							{ if (!m_ProjectileFired) ActingShooter::StopAnimations(); }	///< Else his empty hand would hold another one
	void				OnWielded() override;
	static void			FindBestWeapon();									///< Takes it up; the paralyzer when no other has rounds

protected:
	void				OnCreated() override;
	void				NotifyHearManager(fp_FPSPlayer &) override			{ }	///< Only the explosion is heard
	bool				HasRound();											///< One moves into an empty clip, if there is any
	Task				WaitForFireTime();
	void				GiveWay();											///< To the best weapon, if he still holds this one
	Task				LookAfterIt();										///< For a moment, before he gives way
	virtual Task		SwitchBack()										{ co_return; }	///< Runs from each shot on
	fp_Bullet *			Launch(const Vec3 &inPosition, const Quat &inRotation);	///< Counts as done also when there is nothing to launch: then none

	bool				m_ProjectileFired = false;							///< Since the last Fire
};
