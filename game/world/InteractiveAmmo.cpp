// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/world/InteractiveAmmo.h"
#include "engine/core/World.h"

COMPONENT(InteractiveAmmo);
COMPONENT(InteractiveWeapon);
COMPONENT(InteractiveWeaponSimple);

bool InteractiveAmmo::OnUse() { return { }; }
void InteractiveAmmo::OnCreated() { }
void InteractiveAmmo::OnFirstRun() { }
void InteractiveAmmo::HandleAmmoFull() { }

bool InteractiveWeapon::OnUse() { return { }; }

bool InteractiveWeaponSimple::OnUse() { return { }; }
