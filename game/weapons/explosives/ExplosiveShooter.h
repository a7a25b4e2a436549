#pragma once
#include "game/weapons/shooting/ActingShooter.h"

/// Base of weapons that leave the player's hand: grenades and mines. Afterwards the player takes another weapon
class ExplosiveShooter : public ActingShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;
	int					Reload(int) override								{ return 0; }
	/// Does nothing after a shot, or the empty hand would hold another projectile
	void				StopAnimations() override							{ if (!m_ProjectileFired) ActingShooter::StopAnimations(); }
	void				OnWielded() override;
	/// Changes to the best weapon. If that is already in hand, or no weapon has ammunition, changes to the paralyzer
	static void			FindBestWeapon();

protected:
	void				OnCreated() override;
	void				NotifyHearManager(fp_FPSPlayer &) override			{ }	///< Does nothing, since only the explosion is heard
	bool				HasRound();									///< Returns true when a round is in the clip. An empty clip first gets one from the reserve
	Task				WaitForFireTime();
	void				GiveWay();											///< Changes to the best weapon, unless the player has already chosen another one
	Task				LookAfterIt();										///< Waits while the player watches the projectile
	virtual Task		SwitchBack()										{ co_return; }	///< Starts after each successful call of Fire
	/// Returns the projectile, or null if there is none. Counts as a shot in both cases
	fp_Bullet *			Launch(const Vec3 &inPosition, const Quat &inRotation);

	bool				m_ProjectileFired = false;							///< True when a projectile was launched since the last successful call of Fire
};
