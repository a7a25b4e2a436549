// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/AutoRegeneration.h"
#include "engine/core/World.h"

COMPONENT(AutoRegeneration);

bool AutoRegeneration::IsEnabled() { return { }; }
void AutoRegeneration::SetIsEnabled(bool) { }
void AutoRegeneration::OnCreated() { }
void AutoRegeneration::OnFrame() { }
void AutoRegeneration::OnDestroyed() { }
