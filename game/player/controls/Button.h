#pragma once
#include "engine/core/Task.h"
#include "engine/widgets/UISprite.h"
#include "game/menus/hud/GUIConversions.h"
#include "game/player/controls/ControllerManager.h"

/// A button of the HUD: a finger that begins on its picture holds it until it lifts. What it does is known to ControllerManager alone
class Button : public Component
{
public:
	FIELD(Ref<UISprite>, m_UISprite);										///< With all below its object
	FIELD(float, m_TouchZoneMultiplier, 1);									///< Of the picture's size

	bool				IsPressed() const									{ return m_IsPressed; }
	void				ComputeTouchZone();
	void				SetPosition(float inX, float inY);					///< On the screen
	ScreenRect			GetButtonArea();

protected:
	void				OnCreated() override								{ Show(m_UISprite, false); }	///< Some are switched off in the scene
	void				OnEnabled() override;
	void				OnFirstRun() override								{ StartTask(this, Initialize()); }
	void				OnDisabled() override;
	virtual void		OnInitialize();										///< Once the HUD's camera is there
	virtual void		OnTouchStateChanged(const ControllerManager::TouchStateInfo &inTouch);
	virtual Task		Initialize();										///< Waits for the camera
	static void			Show(const Ref<UISprite> &inSprite, bool inIsShown);	///< With all below its object

	bool				m_IsInitialized = false;

private:
	ScreenRect			m_TouchZone;
	bool				m_IsPressed = false;
	int					m_FingerID = -1;
};
