#pragma once
#include "engine/core/SceneObject.h"

/// Brings fingers and the mouse to the interface
namespace UIInput
{
	void				Step();												///< Once a frame, before the game's frame steps
	SceneObject *		GetHovered();										///< The object under the mouse
}
