#include "game/room/SlidingDoor.h"
#include "engine/core/Clock.h"

COMPONENT(SlidingDoor, .m_Operations = { OPERATION(SlidingDoor, Open) });

void SlidingDoor::OnCreated() { m_Closed = m_Leaf->GetLocalPosition(); }
void SlidingDoor::OnInside(const Contact &) { Open(); }

void SlidingDoor::Open()
{
	m_ClosesAt = Clock::Now() + m_OpenFor;
	if (m_LettingThrough.IsRunning() && !m_IsClosing) return;
	m_LettingThrough.Stop();
	m_LettingThrough.Start(this, LetThrough());
}

Task SlidingDoor::LetThrough()
{
	m_IsClosing = false;
	co_await Slide(m_Closed + m_Way);
	m_IsOpen = true;
	while (Clock::Now() < m_ClosesAt) co_await NextFrame();

	m_IsClosing = true;
	m_IsOpen = false;
	co_await Slide(m_Closed);
}

Tween &SlidingDoor::Slide(const Vec3 &inTo)
{
	m_Sound->Play();
	m_Slide.Stop();															// It may be on its way back
	return m_Slide = MoveTo(*m_Leaf, inTo, m_Duration);
}
