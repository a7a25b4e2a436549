#include "engine/widgets/UIStretch.h"
#include "engine/picture/Picture.h"

COMPONENT(UIStretch, .m_Priority = -70);							// Runs before the anchors below it, which use its scale

void UIStretch::Fit()
{
	const Vec2 screen{ float(Picture::GetWidth()), float(Picture::GetHeight()) };
	const float x = screen.x / m_ScreenSize.x;
	const float y = screen.y / m_ScreenSize.y;
	const float diagonal = screen.GetLength() / m_ScreenSize.GetLength();
	Vec3 scale = GetObject().GetLocalScale();
	switch (m_Stretch)
	{
	case EStretch::Both:		scale.x = x; scale.y = y; break;
	case EStretch::Width:		scale.x = x; break;
	case EStretch::Height:		scale.y = y; break;
	case EStretch::ByHeight:	scale.x = scale.y = y; break;
	case EStretch::ByDiagonal:	scale.x = scale.y = diagonal; break;
	}
	if (scale != GetObject().GetLocalScale()) GetObject().SetLocalScale(scale);
}
