#pragma once
#include "engine/widgets/UIAnchor.h"
#include "engine/widgets/UISprite.h"
#include "game/menus/GUIConversions.h"

/// A stick on the screen. It takes the finger that moves within its zone and keeps it until it lifts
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
	void				LatchedFinger(int inFinger);						///< Another stick has taken it

	static constexpr float tapTimeDelta = 0.3f;
	STATIC_FIELD(std::vector<Ref<Joystick>>, m_Joysticks);					///< The enabled ones

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFirstRun() override;
	void				OnFrame() override;
	void				OnDisabled() override;
	Task				Initialize();

	ScreenRect			m_RecomputedTouchZone;
	float				m_OriginalAlpha = 1, m_FadeOutAlpha = 0, m_StartFadeFrom = 0;
	double				m_FadeInTimeStamp = -1, m_FadeOutTimeStamp = -1, m_LastInputTimeStamp = -1;
	Ref<UIAnchor>		m_JoystickAnchor;
	Vec2				m_Position, m_DeltaPosition, m_PreviousPosition;
	int					m_TapCount = 0, m_LastFingerId = -1;
	float				m_TapTimeWindow = 0;
	Vec2				m_FingerDownPos, m_JoystickOffset, m_TouchZoneCenter, m_AreaTextureSize;
	ScreenRect			m_JoystickOriginalPosAndSize, m_JoystickLastPosAndSize;
	bool				m_IsInitialized = false;
};
