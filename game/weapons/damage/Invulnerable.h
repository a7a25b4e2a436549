#pragma once
#include "game/weapons/damage/Destruction.h"

/// While m_IsInvulnerable is true, everything at and below this object takes only a tenth of the damage.
/// Damage by scripts still counts fully, and so does a hit of which a tenth is enough to kill
class Invulnerable : public Component
{
public:
	FIELD(bool, m_IsInvulnerable, true);

private:
	void				OnCreated() override;
	bool				OnDamage(const Destruction::Damage &inDamage);
};
