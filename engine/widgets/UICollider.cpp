#include "engine/widgets/UICollider.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UIPanel.h"

COMPONENT(UICollider);

Bounds UICollider::GetBounds() const
{
	Vec2 center = m_Center, size = m_Size;
	if (size == Vec2())
	{
		const UIPanel *const panel = GetObject().Get<UIPanel>();
		if (panel == nullptr || !panel->m_IsClipped) return UI::GetBounds(GetObject(), GetObject());
		center = panel->m_ClipCenter;
		size = panel->m_ClipSize;
	}
	return { { center.x - size.x / 2, center.y - size.y / 2, 0 }, { center.x + size.x / 2, center.y + size.y / 2, 0 } };
}
