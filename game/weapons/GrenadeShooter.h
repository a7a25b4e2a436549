#pragma once
#include "game/weapons/ExplosiveShooter.h"

/// Throws a grenade as soon as it is in hand
class GrenadeShooter : public ExplosiveShooter
{
public:
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;

private:
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;
	Task				SwitchBack();
};
