#include "game/room/SlidingDoor.h"
#include "engine/core/Clock.h"

COMPONENT(SlidingDoor, .m_Operations = { OPERATION(SlidingDoor, Open) });

void SlidingDoor::OnCreated()
{
	m_Closed = m_Leaf->GetLocalPosition();
	if (m_OtherLeaf) m_OtherClosed = m_OtherLeaf->GetLocalPosition();
}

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
	if (m_Doorway) m_Doorway->m_IsOpen = true;
	co_await Slide(1);
	m_IsOpen = true;
	while (Clock::Now() < m_ClosesAt) co_await NextFrame();

	m_IsClosing = true;
	m_IsOpen = false;
	co_await Slide(0);
	if (m_Doorway) m_Doorway->m_IsOpen = false;
}

Tween &SlidingDoor::Slide(float inOpen)
{
	m_Sound->Play();
	m_Slide.Stop();															// It may be on its way back
	m_OtherSlide.Stop();
	if (m_OtherLeaf) m_OtherSlide = MoveTo(*m_OtherLeaf, m_OtherClosed - m_Way * inOpen, m_Duration);
	return m_Slide = MoveTo(*m_Leaf, m_Closed + m_Way * inOpen, m_Duration);
}
