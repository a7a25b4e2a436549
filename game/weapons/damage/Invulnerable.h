#pragma once
#include "game/weapons/damage/Destruction.h"

/// While it is on, all at and below its object take a tenth of the damage; but no less than the end of them
class Invulnerable : public Component
{
public:
	FIELD(bool, m_IsInvulnerable, true);

private:
	void				OnCreated() override;
	bool				OnDamage(const Destruction::Damage &inDamage);
};
