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
	m_Slide.Stop();															// It may be half closed
	co_await (m_Slide = MoveTo(*m_Leaf, m_Closed + m_Way, m_Duration));
	m_IsOpen = true;
	while (Clock::Now() < m_ClosesAt) co_await NextFrame();

	m_IsClosing = true;
	m_IsOpen = false;
	co_await (m_Slide = MoveTo(*m_Leaf, m_Closed, m_Duration));
}
