#include "engine/core/Clock.h"
#include "game/weapons/Destruction.h"

/// Hurts whoever stays in the trigger volumes on its object
class Hazard : public Component
{
	FIELD(float, m_Damage, 15);												///< In a second
	FIELD(float, m_Interval, 0.5f);											///< Seconds between its hits
	FIELD(Destruction::DamageType, m_DamageType, Destruction::DamageType::Fire);

	void			OnInside(const Contact &inContact) override
	{
		Destruction *const victim = inContact.GetOther().GetAbove<Destruction>();
		if (!IsEnabled() || victim == nullptr ) return;
		if (Clock::Now() >= m_Last + m_Interval) m_Last = Clock::Now();
		if (Clock::Now() != m_Last) return;									// All who are there get it at the same moment
		const Destruction::HitInfo hit(&GetObject(), &victim->GetObject(), victim->GetObject().GetPosition(), { }, { });
		victim->DoDamage(m_Damage * m_Interval, m_DamageType, &hit);
	}

	double			m_Last = -1;
};
COMPONENT(Hazard);
