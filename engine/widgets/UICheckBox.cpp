#include "engine/widgets/UICheckBox.h"
#include "engine/widgets/UIWidget.h"

COMPONENT(UICheckBox, .m_Priority = -50);

static std::vector<UICheckBox *> sCheckBoxes;

void UICheckBox::OnCreated()
{
	UIControl::OnCreated();
	sCheckBoxes.push_back(this);
}

void UICheckBox::OnDestroyed() { std::erase(sCheckBoxes, this); }

void UICheckBox::OnClicked()
{
	if (!IsEnabled()) return;
	m_IsChecked = !m_IsChecked;
	m_OnChange.Call(m_IsChecked);
}

void UICheckBox::ShowAll()
{
	for (const UICheckBox *box : sCheckBoxes)
		if (box->m_Mark && box->m_Mark->IsEnabled() != box->m_IsChecked) box->m_Mark->SetEnabled(box->m_IsChecked);
}
