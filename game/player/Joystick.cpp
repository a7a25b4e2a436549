// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/Joystick.h"
#include "engine/core/World.h"

COMPONENT(Joystick);

void Joystick::SetupJoystick() { }
void Joystick::ResetJoystick() { }
void Joystick::LatchedFinger(int) { }
void Joystick::OnCreated() { }
void Joystick::OnEnabled() { }
void Joystick::OnFirstRun() { }
void Joystick::OnFrame() { }
void Joystick::OnDisabled() { }
Task Joystick::Initialize() { co_return; }
