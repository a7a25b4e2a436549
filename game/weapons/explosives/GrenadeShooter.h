#pragma once
#include "game/weapons/explosives/ExplosiveShooter.h"

/// Throws a grenade without waiting for the trigger, once the grenade is in hand
class GrenadeShooter : public ExplosiveShooter
{
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;
	Task				SwitchBack() override;
};
