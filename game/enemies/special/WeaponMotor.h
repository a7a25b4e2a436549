#pragma once

#include "engine/core/SceneObject.h"

/// Spins an enemy's barrels about their z, or slides a row of a saw's teeth along its -y. Runs after the figure's clips, which pose every node
class WeaponMotor : public Component
{
public:
	FIELD(float, m_Spin);													///< Degrees a second at full throttle
	FIELD(float, m_Slide);													///< Metres a second at full throttle
	FIELD(float, m_ToothSpacing, 1);										///< After sliding so far it begins again
	FIELD(float, m_RampTime, 1);											///< Seconds from rest to full speed, and back

	/// For all motors below the object; 0 stops them, 1 is full speed
	static void			SetThrottle(SceneObject &ioEnemy, float inThrottle);

private:
	void				OnLate() override;

	float				m_Throttle = 0, m_Speed = 0;
	float				m_Angle = 0, m_Travel = 0;
};
