#pragma once
#include <memory>

/// Another program on the same display, which takes the keyboard as a screen lock or a volume key does. Under X11 only
class OtherScreenUser
{
public:
						OtherScreenUser();
						~OtherScreenUser();

	static bool			IsPossible();
	void				PressKey(const char *inName);						///< In the window that has the focus. It is never let go
	bool				TakeKeyboard();
	void				GiveKeyboardBack();
	void				TakeFocus();										///< By keys, as Alt+Tab does, with a window of its own
	void				GiveFocusBack();

private:
	struct Connection;
	std::unique_ptr<Connection> m_Connection;
};
