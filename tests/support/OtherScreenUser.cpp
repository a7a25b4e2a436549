#include "tests/support/OtherScreenUser.h"
#include <X11/Xlib.h>

struct OtherScreenUser::Connection
{
	Display *			m_Display = XOpenDisplay(nullptr);
	Window				m_LastFocus = None;
};

OtherScreenUser::OtherScreenUser() : m_Connection(std::make_unique<Connection>()) { }
OtherScreenUser::~OtherScreenUser() { XCloseDisplay(m_Connection->m_Display); }

bool OtherScreenUser::IsPossible()
{
	Display *const display = XOpenDisplay(nullptr);
	if (display != nullptr) XCloseDisplay(display);
	return display != nullptr;
}

void OtherScreenUser::PressKey(const char *inName)
{
	Display *const display = m_Connection->m_Display;
	XEvent event = { };
	int revertsTo;
	XGetInputFocus(display, &event.xkey.window, &revertsTo);
	event.type = KeyPress;
	event.xkey.root = DefaultRootWindow(display);
	event.xkey.keycode = XKeysymToKeycode(display, XStringToKeysym(inName));
	event.xkey.same_screen = True;
	XSendEvent(display, event.xkey.window, True, KeyPressMask, &event);
	XSync(display, False);
}

bool OtherScreenUser::TakeKeyboard()
{
	Display *const display = m_Connection->m_Display;
	return XGrabKeyboard(display, DefaultRootWindow(display), False, GrabModeAsync, GrabModeAsync, CurrentTime) == GrabSuccess;
}

void OtherScreenUser::GiveKeyboardBack()
{
	XUngrabKeyboard(m_Connection->m_Display, CurrentTime);
	XSync(m_Connection->m_Display, False);
}

void OtherScreenUser::TakeFocus()
{
	Display *const display = m_Connection->m_Display;
	int revertsTo;
	XGetInputFocus(display, &m_Connection->m_LastFocus, &revertsTo);
	const Window window = XCreateSimpleWindow(display, DefaultRootWindow(display), 0, 0, 9, 9, 0, 0, 0);
	XMapWindow(display, window);
	TakeKeyboard();
	XSetInputFocus(display, window, RevertToNone, CurrentTime);
	GiveKeyboardBack();
}

void OtherScreenUser::GiveFocusBack()
{
	XSetInputFocus(m_Connection->m_Display, m_Connection->m_LastFocus, RevertToNone, CurrentTime);
	XSync(m_Connection->m_Display, False);
}
