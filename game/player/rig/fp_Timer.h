#pragma once
#include "engine/core/Task.h"
#include <functional>

/// A call that comes later, in the player's time. It comes whether or not its owner is switched off meanwhile, but not after the owner's end,
/// nor in another scene. This is a handle: cancelling what has been called, or never was asked for, does nothing
class fp_Timer
{
public:
	using Callback = std::function<void ()>;

	/// At once when the time is 0 or less. Further calls follow after the interval, or after the same time when that is 0
	static fp_Timer		In(Component *inOwner, float inSeconds, Callback inCallback, int inIterations = 1, float inInterval = 0);
	template <class C> static fp_Timer In(C *inOwner, float inSeconds, void (C::*inMethod)())	{ return In(inOwner, inSeconds, [inOwner, inMethod]() { (inOwner->*inMethod)(); }); }
	void				Schedule(Component *inOwner, float inSeconds, Callback inCallback);	///< One more wait on this timer, beside those that run
	bool				IsWaiting() const									{ return m_TaskID.IsRunning() || std::ranges::any_of(m_Scheduled, &TaskID::IsRunning); }
	void				Cancel();

private:
	TaskID				m_TaskID;
	std::vector<TaskID>	m_Scheduled;
};
