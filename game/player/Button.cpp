// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/Button.h"
#include "engine/core/World.h"

COMPONENT(Button);

void Button::ComputeTouchZone() { }
void Button::SetPosition(float, float) { }
ScreenRect Button::GetButtonArea() { return { }; }
void Button::OnEnabled() { }
void Button::OnFirstRun() { }
void Button::OnDisabled() { }
void Button::OnInitialize() { }
void Button::OnTouchStateChanged(const ControllerManager::TouchStateInfo &) { }
Task Button::Initialize() { co_return; }
