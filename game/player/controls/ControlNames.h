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

/// What prompts and hints call the controls of the device in the player's hands
namespace ControlNames
{
	EDevice				GetDeviceInUse();
	std::string			Get(ControllerManager::ButtonType inButton, EDevice inDevice);	///< "E", "LEFT SHOULDER", "RELOAD BUTTON"; "?" if it has none
	std::string			GetPadPart(const std::string &inMapped);			///< "RIGHT TRIGGER" for "JB7"; empty if no pad has it

	/// Puts names in place of <Move>, <Look>, <ForwardKey>, <LeftKey>, <RightKey> and each ButtonType, such as <Fire>
	std::string			Fill(std::string inText, EDevice inDevice);
}
