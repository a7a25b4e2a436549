#pragma once

/// Tells when the player wants to skip what he watches: by the menu or back button, or by any two presses within a second
class SkipInput
{
public:
	bool				InputEvent();										///< Once a frame

private:
	double				m_LastInput = -1e9;									///< Game time
};
