// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/AutoShooting.h"
#include "engine/core/World.h"

COMPONENT(AutoShooting);

void AutoShooting::Initialize() { }
void AutoShooting::OnCreated() { }
void AutoShooting::OnEnabled() { }
void AutoShooting::OnDisabled() { }
void AutoShooting::OnDestroyed() { }
Task AutoShooting::Detect() { co_return; }
Task AutoShooting::SwitchWeapon() { co_return; }
void AutoShooting::FindCamera() { }
void AutoShooting::RegisterInventoryCallback() { }
void AutoShooting::OnCurrentAmmoChanged(WeaponID, int32_t, int32_t, int32_t) { }
void AutoShooting::OnCurrentInventoryAmmoChanged(WeaponID, int32_t, int32_t, int32_t) { }
bool AutoShooting::DetectLiveEnemy(const SceneObject &) { return { }; }
bool AutoShooting::DetectEnemyByGroupManager(const SceneObject &, float) { return { }; }
bool AutoShooting::DetectEnemyByRayCast(const SceneObject &) const { return { }; }
const Destruction &AutoShooting::GetRootDestruction(const Destruction &inPart) { return inPart; }
void AutoShooting::HandleWantToShoot(double, bool) { }
void AutoShooting::HandleWantToReload(double) { }
void AutoShooting::DetermineReload(int32_t, int32_t, int32_t) { }
void AutoShooting::StartShooting() { }
void AutoShooting::StopShooting() { }
bool AutoShooting::CanShoot(WeaponID) { return { }; }
bool AutoShooting::CanReload(WeaponID) { return { }; }
float AutoShooting::GetRayCastLength(WeaponID) { return { }; }
