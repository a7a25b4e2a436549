// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/fp_FPSCamera.h"
#include "engine/core/World.h"

COMPONENT(fp_FPSCamera);

void fp_FPSCamera::SetAngle(float, float) { }
void fp_FPSCamera::Turn180(bool) { }
void fp_FPSCamera::ComputeYawPitch(const fp_FPSCamera &, const Vec3 &, float &, float &) { }
void fp_FPSCamera::DoEarthQuake(float, float, float, float, float) { }
void fp_FPSCamera::DoBomb(const Vec3 &, float, float, const Vec2 &, float, float, float, const Vec3 &, const Vec3 &) { }
void fp_FPSCamera::DoBomb(float) { }
void fp_FPSCamera::DoStomp(float) { }
void fp_FPSCamera::Zoom() { }
void fp_FPSCamera::SnapZoom() { }
void fp_FPSCamera::Refresh() { }
void fp_FPSCamera::SnapSprings() { }
void fp_FPSCamera::StopSprings() { }
void fp_FPSCamera::SwitchWeapon(int, std::function<void ()>) { }
void fp_FPSCamera::CancelWeaponSwitch() { }
void fp_FPSCamera::SetWeapon(int) { }
void fp_FPSCamera::SetWeaponLayer(int) { }
void fp_FPSCamera::OnDeath() { }
void fp_FPSCamera::Revive() { }
void fp_FPSCamera::OnCreated() { }
void fp_FPSCamera::OnEnabled() { }
void fp_FPSCamera::OnFirstRun() { }
void fp_FPSCamera::OnLate() { }
void fp_FPSCamera::OnPhysicsStep() { }
void fp_FPSCamera::OnDisabled() { }
void fp_FPSCamera::SetUpCameras() { }
void fp_FPSCamera::SetUpWeapons() { }
void fp_FPSCamera::OnLook(const ControllerManager::DoubleAxisInfo &) { }
void fp_FPSCamera::OnTurn180Left(const ControllerManager::ButtonStateInfo &) { }
void fp_FPSCamera::OnTurn180Right(const ControllerManager::ButtonStateInfo &) { }
void fp_FPSCamera::UpdateMouseLook() { }
void fp_FPSCamera::UpdateZoom() { }
void fp_FPSCamera::UpdateForces() { }
void fp_FPSCamera::UpdateShakes() { }
void fp_FPSCamera::DoCameraCollision() { }
void fp_FPSCamera::ApplyFallImpact(float) { }
void fp_FPSCamera::DoSwaying(const Vec3 &) { }
void fp_FPSCamera::DoBob(float) { }
void fp_FPSCamera::DetectBobStep(float, float) { }
void fp_FPSCamera::UpdateEarthQuake() { }
void fp_FPSCamera::LowerWeapon() { }
void fp_FPSCamera::DeactivateWhenSilent(Ref<SceneObject>, bool, int) { }
