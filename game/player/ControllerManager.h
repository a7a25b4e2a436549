#pragma once
#include "engine/core/Field.h"

/// The player's controls
class ControllerManager
{
public:
	STATIC_FIELD(bool, FreePad);													///< The movement stick starts where the finger lands

	static void			ResetControllers()											{ }	///< Measures the sticks and buttons on the screen anew
};
