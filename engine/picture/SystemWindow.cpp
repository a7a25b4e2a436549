#include "engine/picture/SystemWindow.h"
#include <SDL.h>
#include <SDL_syswm.h>
#include <stdexcept>
#include <string>

static SDL_Window *sWindow = nullptr;

unsigned long SystemWindow::Open(int inWidth, int inHeight, const char *inTitle, bool inIsHidden)
{
	auto fail = [](const std::string &inReason) { Close(); throw std::runtime_error(inReason); };
	SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
	if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) throw std::runtime_error(SDL_GetError());
	sWindow = SDL_CreateWindow(inTitle, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, inWidth, inHeight, SDL_WINDOW_RESIZABLE | (inIsHidden? SDL_WINDOW_HIDDEN : SDL_WINDOW_SHOWN));
	SDL_SysWMinfo info;
	SDL_VERSION(&info.version);
	if (sWindow == nullptr || !SDL_GetWindowWMInfo(sWindow, &info)) fail(SDL_GetError());
	if (info.subsystem != SDL_SYSWM_X11) fail("the display isn't an X11 one");
	return info.info.x11.window;
}

void SystemWindow::Close()
{
	if (sWindow != nullptr) SDL_DestroyWindow(sWindow);
	sWindow = nullptr;														// SDL stays: a virtual display ends when nobody uses it any more
}

void SystemWindow::GetSize(int &outWidth, int &outHeight) { SDL_GetWindowSize(sWindow, &outWidth, &outHeight); }
