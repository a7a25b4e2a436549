#pragma once
#include "engine/core/Clock.h"

/// Keeps the rate of fire of a gun the same at any frame rate. A shot leaves in the first frame after it was due,
/// so the pause to the next shot must be counted from the moment when the shot was due, not from that frame
class HeldTrigger
{
public:
	/// Call this in each frame in which the gun wants to fire. inSinceDue is the time in seconds since a shot was due, and negative as long as none is due.
	/// Returns the part of this time that counts. If the trigger was pressed only now, that is at most 0, or the gun would fire many shots at once
	double				GetLate(double inSinceDue)
	{
		const bool wasHeld = Clock::Frame() - m_LastFrame <= 1;
		m_LastFrame = Clock::Frame();
		return inSinceDue > 0 && !wasHeld? 0 : inSinceDue;
	}

private:
	uint64_t			m_LastFrame = ~uint64_t(0) / 2;						///< The last frame in which the gun wanted to fire
};
