// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/menus/GUIConversions.h"
#include "engine/core/World.h"

GUIConversions::SpriteInfo GUIConversions::GetRectFrom(const UIWidget &, const UIAnchor *) { return { }; }
void GUIConversions::SetScreenPosition(UIWidget &, float, float) { }
