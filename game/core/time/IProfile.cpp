#include "game/core/time/IProfile.h"

struct ProfileChange
{
	IProfile::State		m_After;
	Event<void (IProfile &)> IProfile::*m_Event;
};

static ProfileChange GetChange(IProfile::State inChange)
{
	switch (inChange)
	{
	case IProfile::State::Enabling:		return { IProfile::State::Enabled, &IProfile::OnStarted };
	case IProfile::State::Disabling:	return { IProfile::State::Disabled, &IProfile::OnStopped };
	case IProfile::State::Resuming:		return { IProfile::State::Enabled, &IProfile::OnResumed };
	default:							return { IProfile::State::Suspended, &IProfile::OnSuspended };
	}
}

Task IProfile::Change(std::shared_ptr<IProfile> inSelf, State inChange)
{
	inSelf->m_ActualState = inChange;
	co_await inSelf->Act(inChange);
	if (inSelf->m_ActualState != inChange) co_return;						// Another change of state began before this one was complete
	const ProfileChange change = GetChange(inChange);
	inSelf->m_ActualState = change.m_After;
	(inSelf.get()->*change.m_Event).Raise(*inSelf);
}

void IProfile::Cancel()
{
	ActCancel();
	m_ActualState = State::Disabled;
}
