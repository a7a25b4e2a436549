#pragma once
#include "engine/picture/Picture.h"

class Renderer;

/// What stands between the plain data of this facility and the display. It exists only while a window is open
class Backend
{
public:
	static void			MarkChanged(Renderer &inRenderer);					///< Switched on or off, or given another mesh or material
};
