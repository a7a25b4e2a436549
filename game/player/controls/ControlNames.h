#pragma once
#include "game/player/controls/ControllerManager.h"

/// A text in the words of each device. Names of controls are filled in
struct DeviceTexts
{
	FIELD(std::string, m_Touch);
	FIELD(std::string, m_Keys);
	FIELD(std::string, m_Gamepad);

	std::string			Get(EDevice inDevice) const;
};

/// Names for the controls of the device that the player uses, for prompts and hints
namespace ControlNames
{
	EDevice				GetDeviceInUse();
	/// Such as "E", "LEFT SHOULDER" or "RELOAD BUTTON"; "?" when the device has no such control
	std::string			Get(ControllerManager::ButtonType inButton, EDevice inDevice);
	std::string			GetPadPart(const std::string &inMapped);			///< "RIGHT TRIGGER" for "JB7"; empty when gamepads have no such part

	/// Replaces <Move>, <Look>, <ForwardKey>, <LeftKey>, <RightKey> and each ButtonType, such as <Fire>, by the names of the controls
	std::string			Fill(std::string inText, EDevice inDevice);
}
