#pragma once
#include "engine/core/Task.h"
#include "engine/widgets/UISlider.h"
#include "engine/widgets/UISprite.h"

/// A prompt to swipe: its thumb is dragged to the end and let go, or pushed there by stick, key or mouse.
/// Enabling shows it anew; disabling lets it fade and then switches its object off. It moves in real time
class UISwipedSprite : public UISlider
{
public:
	FIELD(std::vector<Ref<UISprite>>, m_AnimatedSprites);	///< Arrows, in the order in which they light up
	FIELD(float, m_AnimationDuration, 1);					///< Seconds of an arrow's run, and of fading out
	FIELD(float, m_AngleDeg);								///< 90 is a swipe to the left, -90 to the right, any other upwards
	FIELD(float, m_MouseWay, 150);							///< Pixels by which the mouse has to move
	FIELD(float, m_FingerWay, 0.15f);						///< Heights of the screen by which a finger has to wipe, wherever it is
	FIELD(bool, IsPressed);

	bool				IsDone() const										{ return m_Value == 1 && !IsPressed; }
	void				SetAngleInfoDeg(float inDegrees)					{ m_AngleDeg = inDegrees; }
	void				StopRotate()										{ m_IsThumbAnimated = false; }	///< The thumb stays as it is until it is shown anew
	void				OnPressThumb(SceneObject &inThumb, bool inIsDown) override;

private:
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;
	bool				TakesFocus() const override							{ return false; }
	float				Along(const Vec2 &inPush) const;
	void				FollowDevices();
	void				Animate(float inAlpha);
	Task				Hide();

	float				m_Time = 0;							///< Since it was shown
	float				m_Pushed = 0;						///< How far key and mouse have moved it
	bool				m_IsKeyPushed = false;				///< A tap on a key takes it all the way
	bool				m_IsThumbAnimated = true;
	TaskID				m_HideTaskID;
};
