#include "game/menus/hud/PulseButton.h"

COMPONENT(PulseButton);

static constexpr float cBreath = 1.1f, cBreathTime = 0.5f;					// Scale and seconds of the gentle pulse
static constexpr float cJump = 1.3f, cJumpTime = 0.1f;						// Scale and seconds of the strong pulse
static constexpr double cRestAfterJump = 0.4;								// Seconds

void PulseButton::SetProgress(float inProgress)
{
	if (m_ProgressBar) m_ProgressBar->m_Fill = Clamp01(inProgress);
}

float PulseButton::GetProgress() const { return m_ProgressBar? m_ProgressBar->m_Fill : -1; }

void PulseButton::OnEnabled()
{
	if (m_UISprite && m_OldScale == Vec3()) m_OldScale = m_UISprite->GetObject().GetLocalScale();
	Button::OnEnabled();
	StartPulsing();
}

void PulseButton::OnDisabled()
{
	StopPulsing();
	Button::OnDisabled();
}

void PulseButton::OnTouchStateChanged(const ControllerManager::TouchStateInfo &inTouch)
{
	Button::OnTouchStateChanged(inTouch);
	if (inTouch.m_Phase == ETouch::Began && GetButtonArea().Contains(inTouch.m_ActualPosition)) CreatePulse();
}

void PulseButton::StartPulsing()
{
	StopPulsing();
	if (!m_UISprite) return;
	m_Pulse = ScaleTo(m_UISprite->GetObject(), m_OldScale * cBreath, cBreathTime,
		{ .m_Ease = EEase::OutCubic, .m_NumLoops = -1, .m_Loop = ELoop::YoyoInverse });
}

void PulseButton::StopPulsing()
{
	m_Pulse.Stop();
	if (m_UISprite && m_OldScale != Vec3()) m_UISprite->GetObject().SetLocalScale(m_OldScale);
}

void PulseButton::CreatePulse()
{
	StopPulsing();
	if (!m_UISprite || !IsLive()) return;
	m_Pulse = ScaleTo(m_UISprite->GetObject(), m_OldScale * cJump, cJumpTime, { .m_Ease = EEase::OutCubic, .m_NumLoops = 2, .m_Loop = ELoop::Yoyo });
	StartTask(this, BreatheLater());
}

Task PulseButton::BreatheLater()
{
	co_await Seconds(cRestAfterJump);
	if (IsEnabled()) StartPulsing();
}
