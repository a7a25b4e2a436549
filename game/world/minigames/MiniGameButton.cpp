#include "game/world/minigames/MiniGameButton.h"

COMPONENT(MiniGameButton);

static constexpr float cHalfTime = 0.1f;
static constexpr float cFlashScale = 1.2f, cPulseScale = 1.1f;

static TweenOptions ThereAndBack(float inDelay)
{
	return { .m_Ease = EEase::OutCirc, .m_Delay = inDelay, .m_NumLoops = 2, .m_Loop = ELoop::YoyoInverse, .m_Time = ETime::Real };
}

void MiniGameButton::OnCreated()
{
	m_OriginalScale = GetObject().GetLocalScale();
	m_OriginalColor = m_Sprite->m_Color;
}

void MiniGameButton::Rest()
{
	m_Motion.Stop();
	GetObject().SetLocalScale(m_OriginalScale);
	m_Sprite->m_Color = m_OriginalColor;
}

void MiniGameButton::Flash(SceneObject *inButton, const Color &inColor)
{
	MiniGameButton *const button = inButton != nullptr? inButton->Get<MiniGameButton>() : nullptr;
	if (button == nullptr) return;
	button->Rest();
	button->m_Motion = ScaleTo(*inButton, button->m_OriginalScale * cFlashScale, cHalfTime, ThereAndBack(0));
	button->m_Motion.With(FieldTo(*button->m_Sprite, "m_Color", inColor, cHalfTime, ThereAndBack(0)));
}

void MiniGameButton::Pulse(float inDelay)
{
	if (!m_Motion.IsRunning()) m_Motion = ScaleTo(GetObject(), m_OriginalScale * cPulseScale, cHalfTime, ThereAndBack(inDelay));
}
