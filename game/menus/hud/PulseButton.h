#pragma once
#include "engine/tween/Tween.h"
#include "game/player/controls/Button.h"

/// A button on the screen that invites a press: it pulses gently while shown, pulses strongly when touched, and can show a progress
class PulseButton : public Button
{
public:
	FIELD(Ref<UISprite>, m_ProgressBar);									///< Optional. A child of m_UISprite, so that both are shown and hidden together

	void				SetProgress(float inProgress);						///< 0 to 1
	float				GetProgress() const;								///< Returns -1 without a progress bar

	void				EnableWidgets(bool inEnable)						{ Show(m_UISprite, inEnable); }
	void				StartPulsing();
	void				StopPulsing();
	void				CreatePulse();										///< Adds one strong pulse

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				OnTouchStateChanged(const ControllerManager::TouchStateInfo &inTouch) override;
	Task				BreatheLater();

	Vec3				m_OldScale;											///< The sprite's scale at rest; zero until the button is first enabled
	Tween				m_Pulse;
};
