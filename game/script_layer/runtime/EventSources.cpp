#include "game/script_layer/runtime/EventSources.h"
#include "engine/input/Input.h"

COMPONENT(Flow_GraphStart);
COMPONENT(Flow_EachFrame);
COMPONENT(Flow_CustomEvents, .m_Operations = { { "CustomEvent", &CallByName<&Flow_CustomEvents::Receive> } });
COMPONENT(Flow_KeyInput);

void Flow_GraphStart::OnFrame()
{
	if (!std::exchange(m_HasStarted, true)) OnStart.Raise();
}

void Flow_GraphStart::OnLate()
{
	if (!m_HasStarted) return;
	SetEnabled(false);
	OnLateStart.Raise();
}

void Flow_KeyInput::OnFrame()
{
	const bool wasHeld = std::exchange(m_WasHeld, Input::IsAnyHeld());
	if (m_WasHeld || wasHeld) OnKeyInput.Raise();
}
