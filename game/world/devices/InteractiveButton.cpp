#include "game/world/devices/InteractiveButton.h"
#include "game/world/Wiring.h"
#include "game/world/devices/Tint.h"

COMPONENT(InteractiveButton);

static constexpr float cHideDelay = 0.4f, cFlashTime = 0.7f;

bool InteractiveButton::OnUse()
{
	if (m_Used) return false;
	m_Used = true;
	StartTask(this, Hide());
	for (const Ref<Renderer> &helper : m_Helpers)
		if (helper) helper->SetEnabled(false);
	for (const Ref<Renderer> &light : m_FlashRenderer)
		if (light && m_Cycles > 0) StartTask(this, Flash(light));
	SendBehaviourMessage(*this, "MESSAGE_ON", m_TargetFlow);				// Sent after the tasks are started, since a target may switch the button off
	return InteractiveUsableObject::OnUse();
}

Task InteractiveButton::Hide()
{
	co_await Seconds(cHideDelay);
	RekeaseButton();
}

Task InteractiveButton::Flash(Ref<Renderer> inLight)
{
	const Color original = inLight->GetOwnMaterial().GetColor(Material::cColor);
	SetTint(*inLight, Color());
	co_await TintTo(*inLight, m_FlashColor, cFlashTime / float(m_Cycles), { .m_Ease = EEase::InOutCirc, .m_NumLoops = m_Cycles, .m_Loop = ELoop::Yoyo });
	if (inLight && m_Cycles % 2 == 0) SetTint(*inLight, original);
}
