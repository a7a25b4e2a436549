#pragma once
#include "engine/core/Task.h"
#include "engine/widgets/UISprite.h"
#include "game/menus/hud/GUIConversions.h"
#include "game/player/controls/ControllerManager.h"

/// A button of the HUD. A finger that begins on its picture holds it until it is lifted. Only ControllerManager knows what the button does
class Button : public Component
{
public:
	FIELD(Ref<UISprite>, m_UISprite);										///< Shown and hidden with everything below its object
	FIELD(float, m_TouchZoneMultiplier, 1);									///< Size of the area that takes touches, in sizes of the picture
	FIELD(bool, m_TakesWaitingThumb);										///< If true, a thumb that is there before the button presses it

	bool				IsPressed() const									{ return m_IsPressed; }
	void				ComputeTouchZone();
	void				SetPosition(float inX, float inY);					///< In pixels of the screen
	ScreenRect			GetButtonArea();

protected:
	/// Shows the sprite, since some scenes have it switched off
	void				OnCreated() override								{ Show(m_UISprite, false); }
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;
	virtual void		OnInitialize();										///< Called when the HUD's camera exists
	virtual void		OnTouchStateChanged(const ControllerManager::TouchStateInfo &inTouch);
	static void			Show(const Ref<UISprite> &inSprite, bool inIsShown);	///< Includes everything below its object

	bool				m_IsInitialized = false;

private:
	void				TakeWaitingThumb();

	ScreenRect			m_TouchZone;
	bool				m_IsPressed = false;
	int					m_FingerID = -1;									///< Of the finger that presses it
};
