#pragma once
#include "engine/core/Task.h"
#include "engine/input/Input.h"
#include "engine/widgets/UISprite.h"
#include "game/menus/hud/GUIConversions.h"

/// A stick on the screen. It takes a finger that has landed in its zone once that moves, and keeps it until it lifts
class Joystick : public Component
{
public:
	FIELD(Ref<UISprite>, m_JoystickTexture);								///< The knob
	FIELD(Ref<UISprite>, m_AreaTexture);
	FIELD(float, m_FadeInTime, 0.2f);
	FIELD(float, m_FadeOutTime, 0.5f);
	FIELD(float, m_FadeInAlpha, 1);											///< Of the area while it is held
	FIELD(bool, m_ResetStartingPosition);									///< It begins where the finger lands
	FIELD(bool, m_LockJoystick);											///< The knob never moves
	FIELD(float, m_DeadZone);
	FIELD(bool, m_NormalizeOutput);											///< What is left beside the dead zone counts from 0 to 1
	FIELD(Vec4, m_TouchZone);												///< Left, bottom, width, height in parts of the screen: for sticks without an area, or that begin where the finger lands

	const Vec2 &		Position() const									{ return m_Position; }	///< Each way from -1 to 1
	const Vec2 &		DeltaPosition() const								{ return m_DeltaPosition; }	///< Since the last frame
	void				SetupJoystick();									///< Measures it on the screen anew
	void				ResetJoystick();
	bool				IsFingerDown() const								{ return m_LastFingerId != -1; }

	FIELD(int, m_TapCount);													///< Taps within the running tap window

	static constexpr float tapTimeDelta = 0.3f;								///< Seconds that a tap window lasts
	STATIC_FIELD(std::vector<Ref<Joystick>>, m_Joysticks);					///< The enabled ones

private:
	void				OnCreated() override								{ if (m_AreaTexture) m_OriginalAlpha = m_AreaTexture->m_Color.a; }
	void				OnEnabled() override;
	void				OnFirstRun() override								{ StartTask(this, Initialize()); }
	void				OnFrame() override;
	void				OnDisabled() override;
	Task				Initialize();

	bool				CanClaim(const Touch &inTouch) const;
	void				Claim(const Touch &inTouch);
	void				Follow(const Touch &inTouch);
	Vec2				GetDeflection(const Vec2 &inPixels) const;
	void				LimitDeflection();
	void				PlaceKnob();
	void				FadeTo(float inAlpha, float inSeconds);
	void				UpdateFade();

	float				m_OriginalAlpha = 1, m_FadeOutAlpha = 0;			///< Of the area: as it was made, and while nobody holds it
	float				m_StartFadeFrom = 0, m_FadeTarget = 0, m_FadeDuration = 0;
	double				m_FadeTimeStamp = -1;								///< Its end; -1 when none runs
	double				m_LastInputTimeStamp = -1;							///< When the finger last moved
	ScreenRect			m_RecomputedTouchZone;
	Vec2				m_TouchZoneCenter, m_JoystickOffset;				///< Pixels to its full deflection
	Vec2				m_Position, m_DeltaPosition, m_PreviousPosition;	///< The last one before its limits
	Vec2				m_FingerDownPos;
	float				m_TapTimeWindow = 0;								///< Seconds left in the tap window
	int					m_LastFingerId = -1;
	bool				m_HasWiped = false;									///< The finger has left the place where it landed
	bool				m_IsInitialized = false;
};
