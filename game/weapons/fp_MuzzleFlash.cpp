// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/fp_MuzzleFlash.h"
#include "engine/core/World.h"

COMPONENT(fp_MuzzleFlash);

void fp_MuzzleFlash::Shoot() { }
void fp_MuzzleFlash::Show() { }
void fp_MuzzleFlash::OnCreated() { }
void fp_MuzzleFlash::OnEnabled() { }
void fp_MuzzleFlash::OnFirstRun() { }
void fp_MuzzleFlash::OnDisabled() { }
Task fp_MuzzleFlash::UpdateMuzzleFlash() { co_return; }
Ref<Light> fp_MuzzleFlash::CreateAndSetupLight(const Light &, int, std::string_view) { return { }; }
void fp_MuzzleFlash::SwitchLights(bool) { }
