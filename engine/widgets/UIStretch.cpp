#include "engine/widgets/UIStretch.h"
#include "engine/picture/Picture.h"

COMPONENT(UIStretch, .m_Priority = -70);							// Anchors below it reckon with its scale

void UIStretch::Fit()
{
	Vec3 scale = GetObject().GetLocalScale();
	const float x = float(Picture::GetWidth()) / m_ScreenSize.x, y = float(Picture::GetHeight()) / m_ScreenSize.y;
	if (m_Stretch != EStretch::Height) scale.x = m_Stretch == EStretch::ByHeight? y : x;
	if (m_Stretch != EStretch::Width) scale.y = y;
	if (scale != GetObject().GetLocalScale()) GetObject().SetLocalScale(scale);
}
