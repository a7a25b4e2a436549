#pragma once
#include "tools/pilot/ThreatTracker.h"

/// Where the pilot steps in a fight: away from blows, out of the line of a charge or a gun, and not into a corner
class Footwork
{
public:
	Vec3				Evade(const ThreatTracker &inThreats);				///< Zero when he may stand still
	bool				IsHiding() const									{ return m_IsHiding && m_Decided.IsRunning(); }

private:
	static bool			IsInDanger(const ThreatTracker &inThreats);
	float				Rate(const Vec3 &inDirection, const ThreatTracker &inThreats) const;

	Vec3				m_Direction;
	bool				m_IsHiding = false;									///< In cover, or on his way there
	PilotTimer			m_Decided;
};
