#pragma once
#include "engine/core/Event.h"
#include "engine/input/Input.h"
#include "game/player/controls/JoystickMapping.h"
#include <optional>

class Button;
class Joystick;

/// Where all controls meet: sticks and buttons on the screen, keys and mouse, gamepads. The game listens here and nowhere else
class ControllerManager : public Component
{
public:
	CLASS_ENUM(ButtonType, Fire, Aim, Reload, SwitchWeapon, SpecialAbility, Use, Turn180Left, Turn180Right, Menu, Interaction, Exit, Panic, ObjectiveHelper, Explosion)

	struct AxisInfo { float m_ActualValue = 0, m_DeltaValue = 0; };
	struct DoubleAxisInfo { AxisInfo m_AxisHorizontal, m_AxisVertical; };	///< Right, forward and up are positive
	struct TouchStateInfo
	{
		int				m_FingerId = -1;
		Vec2			m_ActualPosition, m_DeltaPosition;					///< Pixels
		ETouch			m_Phase = ETouch::Began;							///< Never Stationary
	};
	struct ButtonStateInfo
	{
		bool			IsPressed() const									{ return m_Phase == ETouch::Began; }

		ETouch			m_Phase;											///< Began or Ended
	};
	struct ButtonHolder
	{
		void			FireButtonStateChanged(const ButtonStateInfo &inState)	{ OnButtonStateChanged.Raise(inState); }

		ButtonType		m_Type;
		Ref<Button>		m_Button;											///< On the screen
		std::optional<Input::Axis> m_AxisName;								///< Its keys
		JoystickMapping::Axes m_JoystickAxis;
		bool			m_IsButtonPressed = false;
		Event<void (const ButtonStateInfo &)> OnButtonStateChanged;
	};

	static inline Event<void (const DoubleAxisInfo &)> MoveFBLR_DoubleAxisChanged;
	static inline Event<void (const DoubleAxisInfo &)> LookUDLR_DoubleAxisChanged;	///< Amounts for this frame, not positions
	static inline Event<void (const TouchStateInfo &)> TouchStateChanged;

	static const DoubleAxisInfo &MoveFBLR()									{ return m_MoveFBLR; }	///< As it was last told: for who begins to listen
	static const DoubleAxisInfo &LookUDLR()									{ return m_LookUDLR; }
	static ButtonHolder *GetButton(ButtonType inType);						///< None before a HUD is there
	template <class C> static bool SafelyRegisterButtonStateChanged(ButtonType inType, C *inOwner, void (C::*inMethod)(const ButtonStateInfo &), ELasts inLasts = ELasts::WithOwner)	///< False without a HUD, as the next one
	{
		ButtonHolder *const holder = GetButton(inType);
		if (holder != nullptr) holder->OnButtonStateChanged.Add(inOwner, inMethod, inLasts);
		return holder != nullptr;
	}
	template <class C> static bool SafelyUnregisterButtonStateChanged(ButtonType inType, C *inOwner, void (C::*inMethod)(const ButtonStateInfo &))
	{
		ButtonHolder *const holder = GetButton(inType);
		if (holder != nullptr) holder->OnButtonStateChanged.Remove(inOwner, inMethod);
		return holder != nullptr;
	}
	static void			ResetInput();										///< All axes and sticks read 0 until they are moved anew
	static void			ResetControllers();									///< Measures the sticks and buttons on the screen anew

	// ---- Groups of controls. One that is switched off reads as released, whatever presses it
	static bool			MovingEnabled()										{ return m_MovingEnabled; }
	static void			SetMovingEnabled(bool inIsEnabled);
	static bool			LookingEnabled()									{ return m_LookingEnabled; }
	static void			SetLookingEnabled(bool inIsEnabled);
	static bool			ShootingEnabled()									{ return m_ShootingEnabled; }
	static void			SetShootingEnabled(bool inIsEnabled);
	static bool			AbilityEnabled()									{ return IsButtonEnabled(ButtonType::SpecialAbility); }
	static void			SetAbilityEnabled(bool inIsEnabled);
	static bool			InterractionEnabled()								{ return IsButtonEnabled(ButtonType::Interaction); }
	static void			SetInterractionEnabled(bool inIsEnabled);
	static bool			UseEnabled();
	static void			SetUseEnabled(bool inIsEnabled);
	static bool			MenuEnabled();
	static void			SetMenuEnabled(bool inIsEnabled);
	static void			EnableButton(ButtonType inType, bool inIsEnabled);
	static bool			IsButtonEnabled(ButtonType inType);
	static void			ResetMovement();
	static void			ResetLooking();
	static void			ResetButtons();										///< Releases all

	STATIC_FIELD(bool, FreePad);											///< The movement stick starts where the finger lands

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;
	void				OnDestroyed() override;
	void				UpdateMovement();
	void				UpdateLooking();
	void				UpdateTouches();
	static void			UpdateButtons();

	STATIC_FIELD(Ref<ControllerManager>, m_THIS);							///< The newest
	STATIC_FIELD(bool, m_MovingEnabled);
	STATIC_FIELD(bool, m_LookingEnabled);
	STATIC_FIELD(bool, m_ShootingEnabled);
	STATIC_FIELD(bool, m_ButtonsEnabled);
	STATIC_FIELD(Ref<Joystick>, m_JoystickLeft);
	STATIC_FIELD(Ref<Joystick>, m_JoystickRight);
	static DoubleAxisInfo m_MoveFBLR, m_LookUDLR;
	static std::vector<std::unique_ptr<ButtonHolder>> m_Buttons;			///< In the order in which they are asked

	bool				m_FirstTouch = true;								///< The next one counts as a press
	Vec2				m_Screen;											///< For which all was measured
};
