// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/fp_FPSPlayer.h"
#include "engine/core/World.h"

COMPONENT(fp_FPSPlayer);

void fp_FPSPlayer::FireButtonDown() { }
void fp_FPSPlayer::FireButtonUp() { }
void fp_FPSPlayer::ReloadButtonDown() { }
void fp_FPSPlayer::StopFire() { }
void fp_FPSPlayer::SetWantToFire(bool) { }
bool fp_FPSPlayer::SetWeapon(int, bool) { return { }; }
void fp_FPSPlayer::SetNextWeapon() { }
void fp_FPSPlayer::SetPrevWeapon() { }
bool fp_FPSPlayer::WeaponAvailable(int) const { return { }; }
void fp_FPSPlayer::SetAllWeaponUnavailable(bool) { }
void fp_FPSPlayer::SetWeaponAvailable(int, bool) { }
void fp_FPSPlayer::SetWeaponAvailable(const WeaponDefs::WeaponHolder &) { }
void fp_FPSPlayer::ForceSetAmmo(int, int) { }
int fp_FPSPlayer::GetAmmoBoxSizeForWeapon(int) const { return { }; }
void fp_FPSPlayer::Reload(int) { }
fp_FPSWeapon *fp_FPSPlayer::CurrentWeapon() const { return { }; }
int fp_FPSPlayer::CurrentWeaponID() const { return { }; }
fp_FPSShooter *fp_FPSPlayer::CurrentShooter() const { return { }; }
int fp_FPSPlayer::WeaponCount() const { return { }; }
void fp_FPSPlayer::SetIsReloading(bool) { }
void fp_FPSPlayer::SetState(std::string_view, bool) { }
void fp_FPSPlayer::AllowState(std::string_view, bool) { }
void fp_FPSPlayer::ResetState() { }
void fp_FPSPlayer::ReenableWeaponStatesIn(float) { }
void fp_FPSPlayer::SetLockCursor(bool) { }
void fp_FPSPlayer::OnDeath() { }
void fp_FPSPlayer::Revive() { }
float fp_FPSPlayer::GetHP() const { return { }; }
float fp_FPSPlayer::GetMaxHP() const { return { }; }
void fp_FPSPlayer::SetHP(float) { }
void fp_FPSPlayer::OnCreated() { }
void fp_FPSPlayer::OnEnabled() { }
void fp_FPSPlayer::OnFrame() { }
void fp_FPSPlayer::OnDisabled() { }
void fp_FPSPlayer::OnMove(const ControllerManager::DoubleAxisInfo &) { }
void fp_FPSPlayer::OnFire(const ControllerManager::ButtonStateInfo &) { }
void fp_FPSPlayer::OnReload(const ControllerManager::ButtonStateInfo &) { }
void fp_FPSPlayer::OnAim(const ControllerManager::ButtonStateInfo &) { }
void fp_FPSPlayer::OnSwitchWeapon(const ControllerManager::ButtonStateInfo &) { }
void fp_FPSPlayer::InputWalk() { }
void fp_FPSPlayer::InputCrouch() { }
void fp_FPSPlayer::InputFire() { }
void fp_FPSPlayer::InputSetWeapon() { }
void fp_FPSPlayer::InputReload() { }
void fp_FPSPlayer::HandleStepSound() { }
void fp_FPSPlayer::HandleWeaponAndReload() { }
Task fp_FPSPlayer::HandleWeaponAndReload(float) { co_return; }
void fp_FPSPlayer::OnFinishedReloading() { }
void fp_FPSPlayer::ReenableWeaponStates() { }
void fp_FPSPlayer::EnableDeathPOIs(bool) { }
Ref<SceneObject> fp_FPSPlayer::CreateTransform(std::string_view, float) { return { }; }
