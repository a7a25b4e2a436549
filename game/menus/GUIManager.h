#pragma once
#include "engine/core/Enum.h"

/// The groups of the HUD
class GUIManager
{
public:
	CLASS_ENUM(AnchorType, TopLeft, TopRight, Cross, Message, Speech, Objective, Blood, HPBars)

	static void			SetVisibleGUIPart(AnchorType, bool)					{ }	///< Nothing for a group that no HUD has
};
