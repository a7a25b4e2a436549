#pragma once
#include "engine/core/Enum.h"

ENUM(EPadKind, Xbox, PlayStation, Nintendo)

/// What is printed on keys and gamepads. Controls have one name for all of them: "W" is left of "E" on every keyboard, and "Pad Start" is a PlayStation's "Options"
namespace ControlLabels
{
	std::string			Get(int inControl);							///< "Z" for "W" on a French keyboard, "△" for "Pad Y" on a PlayStation's gamepad
	int					GetRevision();								///< Changes when labels change

	void				SetKey(int inControl, std::string inLabel);
	void				ReadKeyboard();								///< As the system has them. Call it each frame: it does nothing unless they have changed
	void				NoteOtherLayout();							///< The keyboard is read anew
	void				SetPadKind(EPadKind inKind);
	void				Forget();
}
