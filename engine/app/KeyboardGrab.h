#pragma once
#include <optional>

union SDL_Event;

/// Under X11 a program can take the keyboard from a window that keeps its focus, as screen locks do
namespace KeyboardGrab
{
	void				Watch();							///< Call it once the window is open
	std::optional<bool>	Read(const SDL_Event &inEvent);		///< True when another program takes the keyboard, false when it gives it back
}
