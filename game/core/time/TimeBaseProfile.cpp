#include "game/core/time/TimeBaseProfile.h"
#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Text.h"
#include "game/core/time/TimeManager.h"

COMPONENT(TimeProfileManager, .m_Priority = -400);
COMPONENT(TimeBaseProfile, .m_Operations = { OPERATION(TimeBaseProfile, ActivateProfile), OPERATION(TimeBaseProfile, DeactivateProfile) });
COMPONENT(DefaultTimeProfile);
COMPONENT(InGameMenuTimeProfile);
COMPONENT(CutSceneTimeProfile);

void TimeBaseProfile::OnEnabled()
{
	ResetValues();
	const TimeProfile::Actions actions{ &TimeBaseProfile::Enable, &TimeBaseProfile::Disable, &TimeBaseProfile::Resume, &TimeBaseProfile::Suspend,
		&TimeBaseProfile::Cancel };
	m_Profile = std::make_shared<TimeProfile>(this, actions, m_Priority, GetObject().GetName() + "(Time)");
	TimeProfileManager::RegisterProfile(m_Profile);
}

void TimeBaseProfile::OnDisabled()
{
	TimeProfileManager::UnregisterProfile(m_Profile);
	m_Profile = nullptr;
}

void TimeBaseProfile::ResetValues()
{
	m_SuspendedWorldTimeShift = m_WorldTimeShift;
	m_SuspendedPlayerTimeShift = m_PlayerTimeShift;
	m_SuspendedTransitionInDuration = m_SuspendedTransitionOutDuration = -1;
}

Task TimeBaseProfile::Enable()
{
	m_SuspendedTransitionInDuration = m_TransitionInDuration;
	co_await Begin(TransitTo());
}

Task TimeBaseProfile::Disable()
{
	m_SuspendedTransitionOutDuration = m_TransitionOutDuration;
	co_await Begin(TransitBack());
}

Task TimeBaseProfile::Resume()
{
	m_TaskID.Stop();
	if (m_SuspendedTransitionInDuration >= 0) co_await Begin(TransitTo());
	else if (m_SuspendedTransitionOutDuration >= 0) co_await Begin(TransitBack());
	else TimeManager::SetTimeSpeed(m_WorldTimeShift, m_PlayerTimeShift, 0);
}

Task TimeBaseProfile::Suspend()
{
	Cancel();
	co_return;
}

void TimeBaseProfile::Cancel()
{
	m_SuspendedWorldTimeShift = TimeManager::WorldTimeScale();
	m_SuspendedPlayerTimeShift = TimeManager::PlayerTimeScale();
	m_TaskID.Stop();
}

Wait TimeBaseProfile::Begin(Task inTransition)
{
	m_TaskID.Stop();
	m_TaskID.Start(this, std::move(inTransition));
	return m_TaskID;
}

Task TimeBaseProfile::TransitTo()
{
	TimeManager::SetTimeSpeed(m_WorldTimeShift, m_PlayerTimeShift, m_SuspendedTransitionInDuration);
	while (m_SuspendedTransitionInDuration >= 0)
	{
		co_await NextFrame();
		m_SuspendedTransitionInDuration -= float(Clock::SteadyDelta());
	}
}

Task TimeBaseProfile::TransitBack()
{
	while (m_SuspendedTransitionOutDuration >= 0)
	{
		GlideToNextProfile(m_SuspendedTransitionOutDuration);
		co_await NextFrame();
		m_SuspendedTransitionOutDuration -= float(Clock::SteadyDelta());
	}
}

void TimeBaseProfile::GlideToNextProfile(float inSeconds)
{
	const std::shared_ptr<TimeProfile> next = TimeProfileManager::NextProfileToActivate();
	const TimeBaseProfile *const owner = next != nullptr? next->Owner() : nullptr;
	if (owner == nullptr) TimeManager::SetTimeSpeed(1, 1, inSeconds);
	else TimeManager::SetTimeSpeed(owner->SuspendedWorldTimeShift(), owner->SuspendedPlayerTimeShift(), inSeconds);
}

// ---- The game's own profiles

void DefaultTimeProfile::OnEnabled()
{
	TimeBaseProfile::OnEnabled();
	ActivateProfile();
}

void DefaultTimeProfile::OnDisabled()
{
	DeactivateProfile();
	TimeBaseProfile::OnDisabled();
}

InGameMenuTimeProfile::InGameMenuTimeProfile()
{
	m_Priority = 10;
	m_WorldTimeShift = m_PlayerTimeShift = TimeManager::cPausedScale;
	m_TransitionInDuration = 0.5f;
	m_TransitionOutDuration = 0.01f;
}

void CutSceneTimeProfile::OnDisabled()
{
	m_TimeTaskID.Stop();
	TimeBaseProfile::OnDisabled();
}

Task CutSceneTimeProfile::TransitTo()
{
	m_TimeTaskID.Stop();
	m_TimeTaskID.Start(this, HandleTimeChanges());
	co_return;
}

Task CutSceneTimeProfile::TransitBack()
{
	m_TimeTaskID.Stop();
	co_return;
}

Task CutSceneTimeProfile::HandleTimeChanges()
{
	TimeManager::SetTimeSpeed(m_RequestedWorldTimeShift, m_RequestedPlayerTimeShift, 0);
	while (true)
	{
		co_await EndOfFrame();
		const bool isNormal = m_RequestedWorldTimeShift == m_WorldTimeShift && m_RequestedPlayerTimeShift == m_PlayerTimeShift;
		if (!isNormal && TimeProfileManager::ActiveProfile() == m_Profile) TimeManager::SetTimeSpeed(m_RequestedWorldTimeShift, m_RequestedPlayerTimeShift, 0);
	}
}
