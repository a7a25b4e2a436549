// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/JoystickManager.h"
#include "engine/core/World.h"

COMPONENT(JoystickManager);

bool JoystickManager::IsJoystickConnected() { return { }; }
const std::string &JoystickManager::GetAxisName(Axes) { static std::string none; return none; }
float JoystickManager::GetAxis(Axes) { return { }; }
float JoystickManager::GetAxisRaw(Axes) { return { }; }
JoystickManager::Mapping JoystickManager::GetActualMapping() { return { }; }
std::string JoystickManager::GetJoystickName() { return { }; }
void JoystickManager::SaveMapping(const Mapping &) { }
void JoystickManager::ResetToDefaults() { }
JoystickManager::Mapping JoystickManager::LoadMapping(const Mapping &) { return { }; }
void JoystickManager::ForceRefreshMapping() { }
void JoystickManager::InitializeMapping() { }
const JoystickManager::Mapping &JoystickManager::GetMapping(std::string_view) { static JoystickManager::Mapping none; return none; }
void JoystickManager::OnCreated() { }
void JoystickManager::OnFirstRun() { }
Task JoystickManager::Detect() { co_return; }
void JoystickManager::DetectNow() { }
