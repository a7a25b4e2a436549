#pragma once

union SDL_Event;

/// Under X11 a program can take the keyboard from a window that keeps its focus, as screen locks do
namespace KeyboardGrab
{
	bool				Read(const SDL_Event &inEvent);		///< Call this for each event. Returns true when the event gives the keyboard back to the window
	bool				IsLasting();						///< True when another program has had the keyboard for a second. A volume key takes it more briefly
}
