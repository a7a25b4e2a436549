#pragma once
#include "engine/input/Input.h"

/// Quick taps at one place are meant for what the first of them has hit. What comes to light there meanwhile gets none of them:
/// neither a list below a popup that has closed, nor a button that has opened under a thumb
namespace UITapGuard
{
	bool				WouldTake(const Vec2 &inPixels);					///< False while a tap there would be ignored
	bool				IsMeant(const Touch &inTouch);						///< Ask it once, when the touch begins
	void				Follow(const Touch &inTouch);						///< Call it in each later frame of the touch
	bool				IsDoubleTap();										///< True while a click comes from a second quick tap
	void				NoteAim();											///< Call it in each frame in which the mouse is locked
	void				NoteReturn(bool inIsClick);							///< Call it when he comes back from another window, perhaps by a click
	void				Forget(int inFinger);								///< For a finger that drags: what it has scrolled away was no surprise
}
