#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"

/// Turns its object on the spot, slower in slow motion
class Rotate : public Component
{
	void			OnFirstRun() override		{ m_Angle = GetObject().GetRotation().GetEuler(); }
	void			OnFrame() override
	{
		m_Angle.y += 100 * Clock::Delta();
		GetObject().SetRotation(Quat::FromEuler(m_Angle));
	}

	Vec3			m_Angle;
};
COMPONENT(Rotate);
