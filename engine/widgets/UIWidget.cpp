#include "engine/widgets/UIWidget.h"

INTERFACE(UIWidget);

Vec2 UIWidget::GetPivotOffset() const { return { -0.5f * float(int(m_Pivot) % 3), 0.5f * float(int(m_Pivot) / 3) }; }

Bounds UIWidget::GetBounds() const
{
	const Vec2 size = GetRelativeSize(), corner = GetPivotOffset() * size;
	return { { corner.x, corner.y - size.y, 0 }, { corner.x + size.x, corner.y, 0 } };
}
