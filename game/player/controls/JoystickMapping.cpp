#include "game/player/controls/JoystickMapping.h"

using Mapping = JoystickMapping::Mapping;
using Axes = JoystickMapping::Axes;

// In the order of the actions: forward, right, look up, look right, fire, aim, reload, switch weapon, slow time, use,
// turn left, turn right, menu, interaction, exit, panic, objective, explosion
const Mapping JoystickMapping::NVIDIA_MAPPING{ "JA2-", "JA1+", "JA4-", "JA3+", "JB7", "JB5", "JB3", "JA6-", "JA6+", "JB0", "JA5-", "JA5+", "JB11", "JB0", "JB1",
	"JB2", "JB4", "JB6" };
const Mapping JoystickMapping::MOGAPRO_MAPPING{ "JA2-", "JA1+", "JA4-", "JA3+", "JB5", "JB3", "JB2", "JA6-", "JA6+", "JB0", "JA5-", "JA5+", "JB11", "JB0",
	"JB1", "JB1", "JB6", "JB4" };
const Mapping JoystickMapping::PS3_MAPPING{ "JA2-", "JA1+", "JA4-", "JA3+", "JB7", "JB5", "JB1", "JA6-", "JA6+", "JB2", "JA5-", "JA5+", "JB11", "JB2", "JB3",
	"JB0", "JB4", "JB6" };
const Mapping JoystickMapping::MOTIONJOY_MAPPING{ "JA2-", "JA1+", "JA6-", "JA3+", "JB7", "JB5", "JB0", "JA10+", "JA10-", "JB2", "JA9-", "JA9+", "JB8", "JB2",
	"JB1", "JB3", "JB4", "JB6" };
const Mapping JoystickMapping::IOS_MAPPING{ "JA2-", "JA1+", "JA4-", "JA3+", "JB11", "JB9", "JB12", "JB4", "JB6", "JB14", "JB7", "JB5", "JB0", "JB14", "JB13",
	"JB15", "JB8", "JB10" };
const Mapping &JoystickMapping::FALLBACK_JOYSTICK_MAPPING = JoystickMapping::NVIDIA_MAPPING;

std::span<const JoystickMapping::Device> JoystickMapping::JOYSTICK_MAP()
{
	static constexpr Device cDevices[] =
	{
		{ "NVIDIA Corporation NVIDIA Controller",	&NVIDIA_MAPPING },
		{ "Sony PLAYSTATION(R)3 Controller",		&PS3_MAPPING },
		{ "MotioninJoy Virtual Game Controller",	&MOTIONJOY_MAPPING },
		{ "CSR8510",								&NVIDIA_MAPPING },
		{ "Mad Catz",								&NVIDIA_MAPPING },
		{ "MadCatz",								&NVIDIA_MAPPING },
		{ "Moga Pro",								&MOGAPRO_MAPPING },
	};
	return cDevices;
}

std::span<const JoystickMapping::Description> JoystickMapping::AxesDescription()
{
	static constexpr Description cDescriptions[] =
	{
		{ Axes::MoveForwardBackward,	"Move Forward/Backward" },
		{ Axes::MoveLeftRight,			"Move Left/Right" },
		{ Axes::AimUpDown,				"Look Up/Down" },
		{ Axes::AimLeftRight,			"Look Left/Right" },
		{ Axes::Fire,					"Fire Button" },
		{ Axes::Aim,					"Aim Button" },
		{ Axes::Reload,					"Reload Button" },
		{ Axes::SpecialAbility,			"Bullet Time Button" },
		{ Axes::Explosion,				"Use Grenade/Tripmine" },
		{ Axes::SwitchWeapon,			"Switch Weapon Button" },
		{ Axes::Use,					"Use Button" },
		{ Axes::Interaction,			"Interaction Button" },
		{ Axes::Exit,					"Stop Interaction" },
		{ Axes::Panic,					"Equip Paralyzer" },
		{ Axes::Turn180Left,			"Turn 180 Left" },
		{ Axes::Turn180Right,			"Turn 180 Right" },
		{ Axes::ObjectiveHelper,		"Show Objective" },
		{ Axes::Menu,					"Menu Button" },
	};
	return cDescriptions;
}
