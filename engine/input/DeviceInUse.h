#pragma once
#include "engine/input/Input.h"

/// Tells which device the player has in his hands: the one that he used last.
/// A mouse that is nudged beside him doesn't count, nor does a gamepad that lies about
namespace DeviceInUse
{
	void				NotePush(int inControl, float inValue);		///< Call it when a device pushes anything
	void				Step();										///< Looks at the mouse and at fingers
	void				Forget();

	EDevice				Get();
	bool				IsMouse();									///< False after keys or another device, until it moves farther than by a nudge
	bool				HoldsPad();									///< True until he presses anything else. That the mouse moves doesn't end it
	float				GetPadRest();								///< A gamepad's pushes up to here, from 0 to 1, don't count
	bool				HasActed();									///< True when it was used in this frame. What is only held doesn't count
}
