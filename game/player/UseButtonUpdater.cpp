// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/UseButtonUpdater.h"
#include "engine/core/World.h"

COMPONENT(UseButtonUpdater);

UseButtonUpdater::UseButtonState UseButtonUpdater::Visible() { return { }; }
void UseButtonUpdater::SetVisible(UseButtonState) { }
bool UseButtonUpdater::Controllable() { return { }; }
void UseButtonUpdater::SetControllable(bool) { }
void UseButtonUpdater::OnCreated() { }
void UseButtonUpdater::OnEnabled() { }
void UseButtonUpdater::OnDisabled() { }
void UseButtonUpdater::OnUse(const ControllerManager::ButtonStateInfo &) { }
Task UseButtonUpdater::Flash() { co_return; }
void UseButtonUpdater::Refresh() { }
