#include "engine/widgets/UIScrollBar.h"
#include "engine/widgets/UISprite.h"

COMPONENT(UIScrollBar, .m_Priority = 100, .m_Operations = { OPERATION(UIScrollBar, SetValue) });	// Runs after the panels have moved

void UIScrollBar::SetValue(float inValue)
{
	m_Value = Clamp01(inValue);
	if (!m_Panel) return;
	m_Panel->SetScroll(m_Value);
	m_PanelPlace = m_Panel->GetObject().GetLocalPosition();
}

void UIScrollBar::OnLate()
{
	if (m_Panel && m_Panel->GetObject().GetLocalPosition() != m_PanelPlace)		// Something else has moved the panel
	{
		m_PanelPlace = m_Panel->GetObject().GetLocalPosition();
		m_Value = m_Panel->GetScroll();
	}
	if (m_Length && m_Panel)
	{
		m_ThumbLength = m_Panel->GetShownPart();
		Vec3 scale = m_Length->GetLocalScale();
		const Vec3 length = GetWay().GetExtents() * (2 * m_ThumbLength);
		(m_IsUpright? scale.y : scale.x) = m_IsUpright? length.y : length.x;
		if (scale != m_Length->GetLocalScale()) m_Length->SetLocalScale(scale);
	}
	PlaceThumb();
}
