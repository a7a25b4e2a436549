// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/WeaponUpdater.h"
#include "engine/core/World.h"

COMPONENT(WeaponUpdater);

void WeaponUpdater::SetVisibleRequest(bool) { }
void WeaponUpdater::OnCreated() { }
void WeaponUpdater::OnEnabled() { }
void WeaponUpdater::OnFirstRun() { }
void WeaponUpdater::OnDisabled() { }
void WeaponUpdater::OnWeaponChanged(WeaponDefs::WeaponID) { }
void WeaponUpdater::OnAmmoChanged(WeaponDefs::WeaponID, int32_t, int32_t, int32_t) { }
