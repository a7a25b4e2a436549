#pragma once
#include "engine/input/Input.h"

/// Fingers on the screen; the mouse counts as one while its cursor is free
namespace Touches
{
	void				Set(int inFinger, const Vec2 &inPosition, bool inIsDown);	///< Counts from the next call of Step on
	void				LiftAll(bool inAreCancelled = false);
	void				DropTaps();
	void				Step();
	void				Forget();

	extern std::vector<Touch> gAll;												///< The touches in this frame, in the order in which they began
}
