#pragma once
#include "engine/input/Input.h"
#include "engine/widgets/UISprite.h"
#include "game/menus/hud/GUIConversions.h"

/// A stick on the screen. When a finger that has landed in its area moves, the stick takes it and keeps it until it is lifted
class Joystick : public Component
{
public:
	FIELD(Ref<UISprite>, m_JoystickTexture);								///< The knob
	FIELD(Ref<UISprite>, m_AreaTexture);
	FIELD(float, m_FadeInTime, 0.2f);
	FIELD(float, m_FadeOutTime, 0.5f);
	FIELD(float, m_FadeInAlpha, 1);											///< Alpha of the area while the stick is held
	FIELD(bool, m_ResetStartingPosition);									///< If true, the stick starts where the finger lands
	FIELD(bool, m_LockJoystick);											///< If true, the knob doesn't move
	FIELD(float, m_DeadZone);
	FIELD(bool, m_NormalizeOutput);											///< If true, the range outside of the dead zone is stretched to 0 to 1
	/// Left, bottom, width and height, as parts of the screen. For sticks without an area, and for those that start where the finger lands
	FIELD(Vec4, m_TouchZone);

	const Vec2 &		Position() const									{ return m_Position; }	///< -1 to 1 on each axis
	const Vec2 &		DeltaPosition() const								{ return m_DeltaPosition; }	///< Change since the last frame
	void				SetupJoystick();									///< Measures its place on the screen anew
	void				ResetJoystick();
	bool				IsFingerDown() const								{ return m_LastFingerId != -1; }

	FIELD(int, m_TapCount);													///< Taps within the running tap window

	static constexpr float tapTimeDelta = 0.3f;								///< Seconds that a tap window lasts
	STATIC_FIELD(std::vector<Ref<Joystick>>, m_Joysticks);					///< The enabled ones

private:
	void				OnCreated() override								{ if (m_AreaTexture) m_OriginalAlpha = m_AreaTexture->m_Color.a; }
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;

	bool				CanClaim(const Touch &inTouch) const;
	void				Claim(const Touch &inTouch);
	void				Follow(const Touch &inTouch);
	Vec2				GetDeflection(const Vec2 &inPixels) const;
	void				LimitDeflection();
	void				PlaceKnob();
	void				FadeTo(float inAlpha, float inSeconds);
	void				UpdateFade();

	float				m_OriginalAlpha = 1, m_FadeOutAlpha = 0;			///< Alpha of the area in the scene, and while nobody holds the stick
	float				m_StartFadeFrom = 0, m_FadeTarget = 0, m_FadeDuration = 0;
	double				m_FadeTimeStamp = -1;								///< When the fade ends; -1 when there is none
	double				m_LastInputTimeStamp = -1;							///< When the finger last moved
	ScreenRect			m_RecomputedTouchZone;
	Vec2				m_TouchZoneCenter, m_JoystickOffset;				///< m_JoystickOffset: pixels to the full deflection
	Vec2				m_Position, m_DeltaPosition, m_PreviousPosition;	///< m_PreviousPosition isn't limited to -1 to 1
	Vec2				m_FingerDownPos;
	float				m_TapTimeWindow = 0;								///< Seconds left in the tap window
	int					m_LastFingerId = -1;
	bool				m_HasWiped = false;									///< The finger has moved away from the place where it landed
	bool				m_IsInitialized = false;
};
