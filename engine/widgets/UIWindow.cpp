#include "engine/widgets/UIWindow.h"
#include "engine/widgets/UITween.h"

COMPONENT(UIWindow, .m_Operations = { OPERATION(UIWindow, Open), OPERATION(UIWindow, Close) });

void UIWindow::OnCreated() { m_Size = m_View->GetLocalScale(); }

void UIWindow::Open()
{
	static constexpr float cSmaller = 0.92f;
	if (m_View->IsSwitchedOn()) return;
	m_View->SetActive(true);
	m_View->SetLocalScale(m_Size * cSmaller);
	UITween::Scale(*m_View, m_Seconds, m_Size);
}

void UIWindow::Close() { m_View->SetActive(false); }
