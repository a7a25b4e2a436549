#pragma once

/// The HUD's button that turns the player towards the objective
class ObjectiveHelperButton
{
public:
	static void			SetVisible(bool)									{ }	///< Nothing without a button
};
