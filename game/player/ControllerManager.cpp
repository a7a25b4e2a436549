// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/ControllerManager.h"
#include "engine/core/World.h"

COMPONENT(ControllerManager, .m_Priority = -40);

ControllerManager::DoubleAxisInfo ControllerManager::m_MoveFBLR, ControllerManager::m_LookUDLR;
std::vector<std::unique_ptr<ControllerManager::ButtonHolder>> ControllerManager::m_Buttons;

ControllerManager::ButtonHolder *ControllerManager::GetButton(ButtonType) { return { }; }
void ControllerManager::ResetInput() { }
void ControllerManager::ResetControllers() { }
void ControllerManager::SetMovingEnabled(bool inIsEnabled) { m_MovingEnabled = inIsEnabled; }
void ControllerManager::SetLookingEnabled(bool inIsEnabled) { m_LookingEnabled = inIsEnabled; }
void ControllerManager::SetShootingEnabled(bool inIsEnabled) { m_ShootingEnabled = inIsEnabled; }
void ControllerManager::SetAbilityEnabled(bool) { }
void ControllerManager::SetInterractionEnabled(bool) { }
bool ControllerManager::UseEnabled() { return { }; }
void ControllerManager::SetUseEnabled(bool) { }
bool ControllerManager::MenuEnabled() { return { }; }
void ControllerManager::SetMenuEnabled(bool) { }
void ControllerManager::EnableButton(ButtonType, bool) { }
bool ControllerManager::IsButtonEnabled(ButtonType) { return { }; }
void ControllerManager::ResetMovement() { }
void ControllerManager::ResetLooking() { }
void ControllerManager::ResetButtons() { }
void ControllerManager::OnCreated() { }
void ControllerManager::OnEnabled() { }
void ControllerManager::OnFrame() { }
void ControllerManager::OnDisabled() { }
void ControllerManager::OnDestroyed() { }
void ControllerManager::UpdateMovement() { }
void ControllerManager::UpdateLooking() { }
void ControllerManager::UpdateTouches() { }
void ControllerManager::UpdateButtons() { }
