#include "game/world/devices/Lift.h"

COMPONENT(Lift);

void Lift::OnCreated() { m_Below = GetObject().GetLocalPosition(); }
void Lift::OnEntered(const Contact &) { if (!m_Ride.IsRunning()) m_Ride.Start(this, GoUpAndDown()); }

Task Lift::GoUpAndDown()
{
	co_await Seconds(m_StartsAfter);
	co_await GoTo(m_Below + m_Way);
	m_IsUp = true;
	co_await Seconds(m_WaitsFor);
	m_IsUp = false;
	co_await GoTo(m_Below);
}

Task Lift::GoTo(Vec3 inPlace)
{
	m_Motor->Play();
	co_await MoveTo(GetObject(), inPlace, m_Duration);
	m_Motor->Stop();
}
