#pragma once

/// Tells when the player wants to skip something: with the menu or back button, or with any two presses within a second
class SkipInput
{
public:
	bool				InputEvent();										///< Call it once a frame

private:
	double				m_LastInput = -1e9;									///< Game time of the last input, in seconds
};
