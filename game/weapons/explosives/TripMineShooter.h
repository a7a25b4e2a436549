#pragma once
#include "game/weapons/explosives/ExplosiveShooter.h"

/// Places a mine on the wall, floor or ceiling in front of the player
class TripMineShooter : public ExplosiveShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;	///< Returns false when the weapon can't fire, or no mine can be placed here
	void				OnUnwieldStarted() override;

private:
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;
	Task				SwitchBack() override;
	void				Refuse();											///< Tells the player why no mine can be placed here, at most once in two seconds

	bool				m_HasLooked = false, m_AllowPlacement = false;
	TimedObject			m_NextRefusal = TimedObjectPlayer();
	Vec3				m_LastValidPosition, m_LastValidNormal, m_LastBeam;
	Ref<SceneObject>	m_LastValidWall;
};
