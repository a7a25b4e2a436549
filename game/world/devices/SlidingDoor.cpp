#include "game/world/devices/SlidingDoor.h"
#include "engine/core/Clock.h"

COMPONENT(SlidingDoor, .m_Operations = { OPERATION(SlidingDoor, Open) });

void SlidingDoor::OnCreated()
{
	m_Closed = m_Leaf->GetLocalPose();
	if (m_OtherLeaf) m_OtherClosed = m_OtherLeaf->GetLocalPose();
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
	return m_Slide = RunTween(*this, [this, from = m_Open, inOpen](float inPart)
	{
		m_Open = from + (inOpen - from) * inPart;
		Place();
	}, m_Duration);
}

void SlidingDoor::Place()
{
	const Pose moved{ m_Way * m_Open, Quat::FromEuler(m_Turn * m_Open) };
	if (m_Leaf) m_Leaf->SetLocalPose({ m_Closed.m_Position + moved.m_Position, m_Closed.m_Rotation * moved.m_Rotation, m_Closed.m_Scale });
	if (m_OtherLeaf) m_OtherLeaf->SetLocalPosition(m_OtherClosed.m_Position - moved.m_Position);
}
