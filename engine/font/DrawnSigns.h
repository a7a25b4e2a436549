#pragma once
#include "engine/font/UIOutline.h"

/// Signs that typefaces lack: those on a PlayStation's gamepad. They are drawn as wide as they are high
namespace DrawnSigns
{
	inline constexpr float cSize = 0.78f, cGap = 0.04f;					///< Height of a sign, and the gap beside it, in lines
	inline constexpr float cBelow = 0.08f;								///< How far it reaches below the line on which letters stand

	/// Returns false for other letters. inMin is the upper left corner, y down
	bool				Find(uint32_t inLetter, const Vec2 &inMin, UIOutline &outOutline);
}
