#include "game/player/controls/ControlNames.h"
#include "engine/input/Axes.h"
#include "engine/input/Controls.h"
#include "game/player/controls/JoystickManager.h"
#include <map>

using ButtonType = ControllerManager::ButtonType;

static constexpr const char *cNameColor = "[FFA62B]";

EDevice ControlNames::GetDeviceInUse()
{
	const EDevice device = Input::GetDeviceInUse();
	return device == EDevice::Gamepad && !JoystickManager::IsJoystickConnected()? EDevice::Keys : device;
}

static std::string GetTouchName(ButtonType inButton)
{
	switch (inButton)
	{
	case ButtonType::SwitchWeapon:		return "Switch button";
	case ButtonType::SpecialAbility:	return "Time button";
	case ButtonType::ObjectiveHelper:	return "Marker button";
	case ButtonType::Explosion:			return "Grenade button";
	case ButtonType::Interaction:		return "Kick button";
	case ButtonType::Turn180Left:
	case ButtonType::Turn180Right:		return "Turn button";
	default:							return Text(ToName(inButton), " button");
	}
}

static std::string GetPlainName(int inControl)
{
	static const std::map<std::string, std::string> cPlainer
	{
		{ "Mouse 1", "Left click" }, { "Mouse 2", "Right click" }, { "Mouse 3", "Middle click" },
		{ "Pad Up", "D-pad up" }, { "Pad Down", "D-pad down" }, { "Pad Left", "D-pad left" }, { "Pad Right", "D-pad right" },
	};
	const std::string name = Controls::GetName(inControl);
	if (cPlainer.contains(name)) return cPlainer.at(name);
	return name.starts_with("Pad ")? name.substr(4) : name;
}

static std::string GetMappedName(ButtonType inButton, EDevice inDevice)
{
	const ControllerManager::ButtonHolder *const button = ControllerManager::GetButton(inButton);
	if (button == nullptr || !button->m_AxisName) return "?";
	const int axis = inDevice == EDevice::Gamepad? Axes::Find(JoystickManager::GetAxisName(button->m_JoystickAxis)) : button->m_AxisName->m_Index;
	const int control = Axes::GetFirstControl(axis);
	return control != Controls::cNone? GetPlainName(control) : "?";
}

static std::string ToCapitals(std::string inName)
{
	for (char &letter : inName) letter = char(std::toupper(uint8_t(letter)));
	return inName;
}

std::string ControlNames::Get(ButtonType inButton, EDevice inDevice)
{
	return ToCapitals(inDevice == EDevice::Fingers? GetTouchName(inButton) : GetMappedName(inButton, inDevice));
}

std::string ControlNames::GetPadPart(const std::string &inMapped)
{
	for (const Axes::EWay way : { Axes::EWay::Positive, Axes::EWay::Negative })
	{
		const int control = Axes::GetFirstControl(Axes::Find(inMapped), way);
		if (control != Controls::cNone) return ToCapitals(GetPlainName(control));
	}
	return { };
}

static std::string GetKeyName(const char *inAxis, Axes::EWay inWay)
{
	const int control = Axes::GetFirstControl(Axes::Find(inAxis), inWay);
	return control != Controls::cNone? ToCapitals(Controls::GetName(control)) : "?";
}

static std::optional<std::string> FindName(const std::string &inControl, EDevice inDevice)
{
	using enum Axes::EWay;
	const std::string forward = GetKeyName("Vertical", Positive), back = GetKeyName("Vertical", Negative);
	const std::string left = GetKeyName("Horizontal", Negative), right = GetKeyName("Horizontal", Positive);
	if (inControl == "ForwardKey") return forward;
	if (inControl == "LeftKey") return left;
	if (inControl == "RightKey") return right;

	const std::string move[] = { Text(forward, " ", left, " ", back, " ", right), "LEFT STICK", "LEFT THUMB" };	// In the order of EDevice
	static constexpr const char *cLook[] = { "MOUSE", "RIGHT STICK", "SWIPE ON THE RIGHT" };
	if (inControl == "Move") return move[int(inDevice)];
	if (inControl == "Look") return cLook[int(inDevice)];
	ButtonType button;
	if (!TypeOf<ButtonType>().Read(&button, inControl, nullptr)) return { };
	return ControlNames::Get(button, inDevice);
}

std::string ControlNames::Fill(std::string inText, EDevice inDevice)
{
	for (size_t open = inText.find('<'); open != inText.npos; open = inText.find('<', open + 1))
	{
		const size_t close = inText.find('>', open);
		if (close == inText.npos) break;
		if (const auto name = FindName(inText.substr(open + 1, close - open - 1), inDevice))
			inText.replace(open, close + 1 - open, Text(cNameColor, *name, "[-]"));
	}
	return inText;
}

std::string DeviceTexts::Get(EDevice inDevice) const
{
	if (inDevice == EDevice::Fingers) return m_Touch;
	return ControlNames::Fill(inDevice == EDevice::Gamepad? m_Gamepad : m_Keys, inDevice);
}
