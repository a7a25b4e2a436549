// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/menus/GUIManager.h"
#include "engine/core/World.h"

COMPONENT(GUIManager);

void GUIManager::SetVisibleGUIPart(AnchorType, bool) { }
bool GUIManager::GetVisibleGUIPart(AnchorType) { return { }; }
GUIManager::AnchorHolder *GUIManager::Find(AnchorType) { return { }; }
