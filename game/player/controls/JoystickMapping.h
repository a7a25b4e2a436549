#pragma once
#include "engine/core/Enum.h"
#include <span>

/// What each part of a gamepad does by default: FALLBACK_JOYSTICK_MAPPING, whatever the pad is called
class JoystickMapping
{
public:
	CLASS_ENUM(Axes, MoveForwardBackward, MoveLeftRight, AimUpDown, AimLeftRight, Fire, Aim, Reload, SwitchWeapon, SpecialAbility, Use, Turn180Left,
		Turn180Right, Menu, Interaction, Exit, Panic, ObjectiveHelper, Explosion)
	static constexpr int cNumAxes = 18;
	using Mapping = std::vector<std::string>;							///< For each action the name of an input axis, such as "JA1+" or "JB7"; empty for none

	/// All but the first are for parts that are numbered as the devices themselves do. The engine numbers all pads alike
	static const Mapping NVIDIA_MAPPING, MOGAPRO_MAPPING, PS3_MAPPING, MOTIONJOY_MAPPING, IOS_MAPPING;
	static const Mapping &FALLBACK_JOYSTICK_MAPPING;

	struct Device { const char *m_NamePart; const Mapping *m_Mapping; };
	struct Description { Axes m_Axis; const char *m_Text; };
	static std::span<const Device> JOYSTICK_MAP();							///< The first one that matches counts: a pad's name must contain its name
	static std::span<const Description> AxesDescription();					///< Names of the actions for players
};
