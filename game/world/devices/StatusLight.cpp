#include "game/world/devices/StatusLight.h"
#include "game/world/devices/Tint.h"

COMPONENT(StatusLight);

void StatusLight::Show(EStatus inStatus)
{
	m_Status = inStatus;
	const auto look = std::ranges::find(m_Looks, inStatus, &Look::m_Status);
	if (look == m_Looks.end()) return;
	for (const Ref<Renderer> &lamp : m_Lamps)
		if (lamp) SetTint(*lamp, look->m_Color);
	if (!m_Label) return;
	m_Label->m_Color = look->m_Color;
	m_Label->SetText(look->m_Text);
}
