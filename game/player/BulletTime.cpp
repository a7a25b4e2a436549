#include "game/player/BulletTime.h"
#include "engine/core/Clock.h"
#include "engine/core/World.h"
#include "engine/sound/AudioSource.h"
#include "game/core/time/TimeManager.h"
#include "game/player/AugmentationData.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"

COMPONENT(BulletTimeProfile);
COMPONENT(BulletTime);

using ButtonType = ControllerManager::ButtonType;

// ---- The speed of time, and the lens effect on the screen

void BulletTimeProfile::Show(float inWeight)
{
	static const MaterialValue cCurvature("_Curvature"), cWeight("_Weight");
	if (!PostPorcessMaterial) return;
	PostPorcessMaterial->SetNumber(cCurvature, inWeight / 6);
	PostPorcessMaterial->SetNumber(cWeight, inWeight);
}

Task BulletTimeProfile::TransitTo()
{
	AudioSource::PlayAt(BulletTimeAudioStart, GetObject().GetPosition());
	TimeManager::SetTimeSpeed(m_WorldTimeShift, m_PlayerTimeShift, m_SuspendedTransitionInDuration);
	while (m_SuspendedTransitionInDuration >= 0)
	{
		co_await NextFrame();
		m_SuspendedTransitionInDuration -= float(Clock::SteadyDelta());
		Show(Clamp01(1 - m_SuspendedTransitionInDuration / m_TransitionInDuration));
	}
	OnTransitionInFinished.Raise();
}

Task BulletTimeProfile::TransitBack()
{
	AudioSource::PlayAt(BulletTimeAudioEnd, GetObject().GetPosition());
	while (m_SuspendedTransitionOutDuration >= 0)
	{
		GlideToNextProfile(m_SuspendedTransitionOutDuration);
		co_await NextFrame();
		m_SuspendedTransitionOutDuration -= float(Clock::SteadyDelta());
		Show(Clamp01(m_SuspendedTransitionOutDuration / m_TransitionOutDuration));
	}
	OnTransitionOutFinished.Raise();
}

// ---- The ability

static const AbilityDefs::SpecialAbility *GetAbility()
{
	const Inventory *const inventory = PlayerStatus::m_Inventory.Get();
	return inventory != nullptr && inventory->CurrentAbility().m_AbilityID == AbilityDefs::AbilityID::BulletTime? &inventory->CurrentAbility() : nullptr;
}

bool BulletTime::IsEnabled() { return m_THIS && m_THIS->m_IsEnabled; }
TimedObject BulletTime::AvailableIn() { return m_THIS? m_THIS->m_AvailableIn : TimedObjectPlayer(); }
float BulletTime::GetStartDuration() { return m_THIS? m_THIS->m_StartDuration : -1; }
bool BulletTime::IsRunning() { return m_THIS && m_THIS->m_IsBulletTimeRunning; }
bool BulletTime::IsForced() { return IsRunning() && m_THIS->m_IsForced; }
void BulletTime::ForceStop() { if (m_THIS) ++m_THIS->m_TaskID; }

void BulletTime::SetIsEnabled(bool inIsEnabled)
{
	if (!m_THIS) return;
	m_THIS->m_IsEnabled = inIsEnabled;
	OnAbilityEnabled.Raise(inIsEnabled);
}

void BulletTime::OnEnabled()
{
	m_THIS = this;
	ControllerManager::SafelyRegisterButtonStateChanged(ButtonType::SpecialAbility, this, &BulletTime::OnButton, ELasts::WhileEnabled);
}

void BulletTime::OnFirstRun()
{
	if (!m_UseSoundLengthForTimeShiftDuration) return;
	if (m_BulletTimeStart) m_StartDuration = m_BulletTimeStart->GetLength();
	if (m_BulletTimeEnd) m_StopDuration = m_BulletTimeEnd->GetLength();
}

void BulletTime::OnDisabled() { if (m_THIS == this) m_THIS = nullptr; }

void BulletTime::OnButton(const ControllerManager::ButtonStateInfo &inState)
{
	if (!inState.IsPressed() || !m_IsEnabled || GetAbility() == nullptr || Clock::Now() < m_AvailableIn) return;
	const float longer = PlayerStatus::m_Augmentations != nullptr? PlayerStatus::m_Augmentations->SpecialAbilityDurationMul : 1;
	if (!m_IsBulletTimeRunning) m_IsForced = false;
	Start(GetAbility()->m_Duration * longer, m_WorldTimeShift, m_PlayerTimeShift);
}

void BulletTime::ForceStart(float inDuration, float inWorldShift, float inPlayerShift)
{
	if (!m_THIS || GetAbility() == nullptr) return;
	if (!IsRunning()) m_THIS->m_IsForced = true;
	m_THIS->Start(inDuration > 0? inDuration : GetAbility()->m_Duration, inWorldShift > 0? inWorldShift : m_THIS->m_WorldTimeShift,
		inPlayerShift > 0? inPlayerShift : m_THIS->m_PlayerTimeShift);
}

void BulletTime::Start(float inDuration, float inWorldShift, float inPlayerShift)
{
	if (!m_IsBulletTimeRunning) StartTask(this, Run(inDuration, inWorldShift, inPlayerShift, *GetAbility()));
}

Task BulletTime::Run(float inDuration, float inWorldShift, float inPlayerShift, AbilityDefs::SpecialAbility inAbility)
{
	BulletTimeProfile &profile = *m_BulletTimeProfile;
	const int id = ++m_TaskID;
	m_IsBulletTimeRunning = true;
	OnAbilityUsed.Raise();
	m_AvailableIn = TimedObjectInfinite();
	m_RenderToTexture->SetEnabled(true);

	profile.m_WorldTimeShift = inWorldShift / inAbility.m_Modifier;
	profile.m_PlayerTimeShift = inPlayerShift * inAbility.m_Modifier;
	profile.m_TransitionInDuration = m_StartDuration;
	profile.m_TransitionOutDuration = m_StopDuration;
	profile.BulletTimeAudioStart = m_BulletTimeStart;
	profile.BulletTimeAudioEnd = m_BulletTimeEnd;
	profile.PostPorcessMaterial = m_RenderToTexture->m_PostPorcessMaterial;
	profile.ActivateProfile();
	co_await EndOfTransition(&profile.OnTransitionInFinished);

	for (const TimedObjectWorld end(inDuration); Clock::Now() <= end && m_TaskID == id; ) co_await NextFrame();

	profile.DeactivateProfile();
	OnAbilityFinished.Raise();
	m_AvailableIn = TimedObjectPlayer(inAbility.m_Recast * (PlayerStatus::m_Augmentations != nullptr? PlayerStatus::m_Augmentations->SpecialAbilityReuseMul
		: 1));
	co_await EndOfTransition(&profile.OnTransitionOutFinished);
	m_RenderToTexture->SetEnabled(false);
	m_IsBulletTimeRunning = false;
}

Task BulletTime::EndOfTransition(Event<void ()> *ioFinished)
{
	m_TransitionFinished = false;
	ioFinished->Add(this, &BulletTime::OnTransitionFinished);
	while (!m_TransitionFinished) co_await NextFrame();
	ioFinished->Remove(this, &BulletTime::OnTransitionFinished);
}
