#pragma once
#include "engine/core/Enum.h"
#include <span>

/// What the parts of a gamepad do, by the make of the pad
class JoystickMapping
{
public:
	CLASS_ENUM(Axes, MoveForwardBackward, MoveLeftRight, AimUpDown, AimLeftRight, Fire, Aim, Reload, SwitchWeapon, SpecialAbility, Use, Turn180Left,
		Turn180Right, Menu, Interaction, Exit, Panic, ObjectiveHelper, Explosion)
	static constexpr int cNumAxes = 18;
	using Mapping = std::vector<std::string>;								///< The name of an input axis for each: "JA1+", "JB7". Empty: none

	static const Mapping NVIDIA_MAPPING, MOGAPRO_MAPPING, PS3_MAPPING, MOTIONJOY_MAPPING, IOS_MAPPING;
	static const Mapping &FALLBACK_JOYSTICK_MAPPING;

	struct Device { const char *m_NamePart; const Mapping *m_Mapping; };
	struct Description { Axes m_Axis; const char *m_Text; };
	static std::span<const Device> JOYSTICK_MAP();							///< The first whose name part a pad's name holds counts
	static std::span<const Description> AxesDescription();					///< As players read it
};
