#include "game/enemies/special/WeaponMotor.h"
#include "engine/core/Clock.h"

COMPONENT(WeaponMotor);

void WeaponMotor::SetThrottle(SceneObject &ioEnemy, float inThrottle)
{
	for (WeaponMotor *motor : ioEnemy.GetAllBelow<WeaponMotor>(EInactive::Include)) motor->m_Throttle = inThrottle;
}

void WeaponMotor::OnLate()
{
	m_Speed = MoveTowards(m_Speed, m_Throttle, Clock::Delta() / m_RampTime);
	m_Angle = std::fmod(m_Angle + m_Spin * m_Speed * Clock::Delta(), 360.0f);
	m_Travel = std::fmod(m_Travel + m_Slide * m_Speed * Clock::Delta(), m_ToothSpacing);
	GetObject().SetLocalPose({ cUp * -m_Travel, Quat::FromEuler({ 0, 0, m_Angle }) });
}
