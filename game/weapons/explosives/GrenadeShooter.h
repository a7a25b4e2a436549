#pragma once
#include "game/weapons/explosives/ExplosiveShooter.h"

/// Throws a grenade as soon as it is in hand
class GrenadeShooter : public ExplosiveShooter
{
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;
	Task				SwitchBack() override;
};
