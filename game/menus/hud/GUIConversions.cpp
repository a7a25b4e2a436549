#include "game/menus/hud/GUIConversions.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UIWidget.h"
#include "game/presentation/CameraProfileManager.h"

bool ScreenRect::Contains(const Vec2 &inPoint) const
{
	const Vec2 max = m_Min + m_Size;
	return inPoint.x >= m_Min.x && inPoint.y >= m_Min.y && inPoint.x < max.x && inPoint.y < max.y;
}

ScreenRect ScreenRect::GetScaled(float inFactor) const { return { m_Min - m_Size * ((inFactor - 1) / 2), m_Size * inFactor }; }

ScreenRect GUIConversions::GetRectFrom(const UIWidget &inWidget)
{
	const Camera *const camera = CameraProfileManager::HUDCamera();
	if (camera == nullptr) return { };
	const Bounds seen = UI::GetPlace(inWidget);
	const Vec3 min = camera->WorldToScreen(seen.m_Min), max = camera->WorldToScreen(seen.m_Max);
	return { { min.x, min.y }, { max.x - min.x, max.y - min.y } };
}

void GUIConversions::SetScreenPosition(UIWidget &ioSprite, float inX, float inY)
{
	const Camera *const camera = CameraProfileManager::HUDCamera();
	if (camera == nullptr) return;
	const Vec3 place = camera->ScreenToWorld({ inX, inY, 1 });
	ioSprite.GetObject().SetPosition({ place.x, place.y, ioSprite.GetObject().GetPosition().z });
}
