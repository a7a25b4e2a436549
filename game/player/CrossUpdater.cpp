// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/CrossUpdater.h"
#include "engine/core/World.h"

COMPONENT(CrossUpdater);

void CrossUpdater::OnEnabled() { }
void CrossUpdater::OnDisabled() { }
void CrossUpdater::OnWeaponImprecisionChanged(float) { }
void CrossUpdater::OnWeaponChanged(WeaponDefs::WeaponID) { }
void CrossUpdater::OnCanHitChanged(WeaponDefs::WeaponID, bool) { }
void CrossUpdater::OnZoomChanged(WeaponDefs::WeaponID, bool) { }
void CrossUpdater::Refresh() { }
