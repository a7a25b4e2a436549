// Not written yet: what has an empty body does nothing
#include "engine/core/World.h"
#include "game/player/fp_FPSCamera.h"

void fp_FPSCamera::SetUpWeapons() { }
void fp_FPSCamera::SwitchWeapon(int, std::function<void ()>) { }
void fp_FPSCamera::CancelWeaponSwitch() { }
void fp_FPSCamera::SetWeapon(int) { }
void fp_FPSCamera::SetWeaponLayer(int) { }
void fp_FPSCamera::LowerWeapon() { }
void fp_FPSCamera::DeactivateWhenSilent(Ref<SceneObject>, bool, int) { }
