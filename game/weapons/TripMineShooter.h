#pragma once
#include "game/weapons/ExplosiveShooter.h"

/// Puts a mine onto the wall or floor before him
class TripMineShooter : public ExplosiveShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;	///< Refused where no mine can be placed

private:
	void				OnDisabled() override;
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;
	Task				SwitchBack();
	static void			EnableControl(bool inIsEnabled);

	bool				m_AllowPlacement = false;
	Vec3				m_LastValidPosition, m_LastValidNormal;
};
