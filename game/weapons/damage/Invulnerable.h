#pragma once
#include "game/weapons/damage/Destruction.h"

/// While enabled, everything at and below its object takes only a tenth of the damage, unless the whole hit would kill it
class Invulnerable : public Component
{
public:
	FIELD(bool, m_IsInvulnerable, true);

private:
	void				OnCreated() override;
	bool				OnDamage(const Destruction::Damage &inDamage);
};
