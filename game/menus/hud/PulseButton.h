#pragma once
#include "engine/tween/Tween.h"
#include "game/player/controls/Button.h"

/// A button on the screen that invites a press: it pulses gently while shown, jumps when touched, and can show a progress
class PulseButton : public Button
{
public:
	FIELD(Ref<UISprite>, m_ProgressBar);									///< Optional; below the button's sprite, so that it shows and hides with it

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

	Vec3				m_OldScale;											///< The sprite's size at rest; zero until it is first enabled
	Tween				m_Pulse;
};
