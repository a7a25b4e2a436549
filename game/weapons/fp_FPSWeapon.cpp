// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/fp_FPSWeapon.h"
#include "engine/core/World.h"

COMPONENT(fp_FPSWeapon, .m_Priority = -5);

void fp_FPSWeapon::AddForce(const Vec3 &, const Vec3 &) { }
void fp_FPSWeapon::AddForce2(const Vec3 &, const Vec3 &) { }
void fp_FPSWeapon::ResetSprings(float, float, float, float) { }
void fp_FPSWeapon::Zoom() { }
void fp_FPSWeapon::SnapZoom() { }
void fp_FPSWeapon::Refresh() { }
void fp_FPSWeapon::SnapPivot() { }
void fp_FPSWeapon::SnapSprings() { }
void fp_FPSWeapon::StopSprings() { }
void fp_FPSWeapon::OnCreated() { }
void fp_FPSWeapon::OnEnabled() { }
void fp_FPSWeapon::OnPhysicsStep() { }
void fp_FPSWeapon::OnDisabled() { }
void fp_FPSWeapon::OnMove(const ControllerManager::DoubleAxisInfo &) { }
void fp_FPSWeapon::UpdateZoom() { }
void fp_FPSWeapon::DoWeaponSwaying(const Vec3 &) { }
void fp_FPSWeapon::DoWeaponBob(float) { }
void fp_FPSWeapon::Shake() { }
