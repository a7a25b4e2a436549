#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

/// On or off, as the frames see it: it changes at most once a frame, and a push shorter than a frame lasts one
class InputSwitch
{
public:
	void				Set(bool inIsOn)							{ m_IsNext = inIsOn; m_HasChanged |= inIsOn != m_IsOn; }
	bool				Step();										///< True when it changes in this frame
	bool				IsOn() const								{ return m_IsOn; }
	bool				IsNext() const								{ return m_IsNext; }		///< As the device has it by now

private:
	bool				m_IsOn = false, m_IsNext = false, m_HasChanged = false;
};

/// Everything that can be pushed on a keyboard, a mouse or a gamepad, by one row of numbers and by name.
/// Devices and scripts push; axes and keys read what is so in this frame
namespace Controls
{
	inline constexpr int cNone = 0;
	inline constexpr int cKeys = 0;									///< As SDL numbers their places on the keyboard
	inline constexpr int cMouseButtons = 512;						///< Left, right, middle, two more
	inline constexpr int cMouseX = cMouseButtons + 5, cMouseY = cMouseX + 1, cWheel = cMouseX + 2;	///< What this frame has added
	inline constexpr int cSticks = cWheel + 1;						///< Left x and y, right x and y: -1 to 1, right and down are positive
	inline constexpr int cPadButtons = cSticks + 4;					///< As SDL numbers them
	inline constexpr int cTriggers = cPadButtons + 21;
	inline constexpr int cCount = cTriggers + 2;

	inline bool			IsMotion(int inControl)						{ return inControl >= cMouseX && inControl <= cWheel; }
	inline bool			IsStick(int inControl)						{ return inControl >= cSticks && inControl < cPadButtons; }
	int					Find(std::string_view inName);				///< cNone when there is none
	std::string			GetName(int inControl);

	void				Push(int inControl, float inValue);			///< From the next frame on; motions add up
	void				LetGo(int inFirst = 0, int inEnd = cCount);
	void				Mute();										///< What is pushed now doesn't move any axis before it is pushed anew
	void				Step();
	void				Forget();

	float				Get(int inControl);
	float				GetUnmuted(int inControl);
	bool				HasChanged(int inControl);					///< Went down or up in this frame
	int					GetNumHeld();								///< Keys and buttons
	bool				IsAnyPressed();
	bool				AreInUse();									///< One of them was pushed in this frame, or the mouse moved
	bool				IsPadInUse();								///< A gamepad was pushed after the last key or move of the mouse
}
