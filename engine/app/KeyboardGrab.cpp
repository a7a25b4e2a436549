#include "engine/app/KeyboardGrab.h"
#include <SDL.h>
#include <SDL_syswm.h>

void KeyboardGrab::Watch() { SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE); }

/// X11 tells it whenever the window gets the keyboard back
static bool IsNothingHeld(const XKeymapEvent &inEvent) { return std::ranges::count(inEvent.key_vector, 0) == std::ssize(inEvent.key_vector); }

std::optional<bool> KeyboardGrab::Read(const SDL_Event &inEvent)
{
	if (inEvent.type != SDL_SYSWMEVENT || inEvent.syswm.msg->subsystem != SDL_SYSWM_X11) return { };
	const XEvent &event = inEvent.syswm.msg->msg.x11.event;
	if (event.type == KeymapNotify && IsNothingHeld(event.xkeymap)) SDL_ResetKeyboard();	// SDL has missed what was let go meanwhile
	if (event.type == FocusOut && event.xfocus.mode == NotifyGrab) return true;
	if (event.type == FocusIn && event.xfocus.mode == NotifyUngrab) return false;
	return { };
}
