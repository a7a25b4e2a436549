#pragma once
#include "engine/core/Field.h"

/// The player's controls
class ControllerManager
{
public:
	STATIC_FIELD(bool, FreePad);													///< The movement stick starts where the finger lands

	// ---- A control that is switched off reads as released
	STATIC_FIELD(bool, MovingEnabled, true);
	STATIC_FIELD(bool, LookingEnabled, true);
	STATIC_FIELD(bool, UseEnabled, true);
	STATIC_FIELD(bool, ShootingEnabled, true);
	STATIC_FIELD(bool, AbilityEnabled, true);

	static void			ResetControllers()											{ }	///< Measures the sticks and buttons on the screen anew
};
