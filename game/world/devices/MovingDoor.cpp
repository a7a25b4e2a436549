#include "game/world/devices/MovingDoor.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/paths/PathBarrier.h"
#include "game/core/Checking.h"
#include "game/core/CustomEvent.h"
#include "game/core/time/TimeManager.h"
#include "game/presentation/visibility/Portal.h"
#include "game/world/devices/Tint.h"

COMPONENT(MovingDoor, .m_Operations = { OPERATION(MovingDoor, CustomEvent), OPERATION(MovingDoor, OpendDoor), OPERATION(MovingDoor, CloseDoor) });

static constexpr float cNearlyOpen = 0.999f, cNearlyClosed = 0.001f;		// As fractions of the clip's length

static void BarWay(const SceneObject &inDoor, bool inIsBarred)
{
	if (PathBarrier *const barrier = inDoor.Get<PathBarrier>()) barrier->SetEnabled(inIsBarred);
}

static void ShowIcons(const std::vector<Ref<Renderer>> &inIcons, bool inAreShown)
{
	for (const Ref<Renderer> &icon : inIcons)
		if (icon) icon->GetObject().SetActive(inAreShown);
}

void MovingDoor::OnCreated()
{
	Checking::NullCheck(m_TargetDoor, "m_TargetDoor", this);
	Animation *const animation = m_TargetDoor->Get<Animation>();
	if (animation != nullptr && m_DoorAnimation) m_AnimationState = animation->Find(m_DoorAnimation->GetName());
	Checking::NullCheck(m_AnimationState, "m_AnimationState", this);
	animation->m_PlaysWhenEnabled = false;

	// Lamps and icons that the scene has switched off on this door are removed from the lists
	for (std::vector<Ref<Renderer>> *list : { &m_ColoredDoorRenderers, &m_EnabledDoorIcons, &m_DisabledDoorIcons })
		std::erase_if(*list, [](const Ref<Renderer> &inOne) { return !inOne || !inOne->GetObject().IsActive(); });

	m_AudioSource = &m_TargetDoor->GetOrAdd<AudioSource>();
	m_AudioSource->m_PlaysWhenEnabled = false;
	SetDoorEnabled(m_DoorEnabled);
}

void MovingDoor::OnEnabled()
{
	TimeManager::RegisterWorldObject(*m_AudioSource, true);
	BarWay(GetObject(), m_ActualState == ActualState::Closed);
	if (m_ActualState != ActualState::Openning && m_ActualState != ActualState::Closing) return;

	// The door was switched off during a movement, perhaps together with its clip. It is now shown at the end of that movement
	PlayClip(m_AnimationState->m_Speed);
	m_AnimationState->SetNormalizedTime(m_ActualState == ActualState::Openning? cNearlyOpen : cNearlyClosed);
	EndMove();
}

void MovingDoor::OnDisabled()
{
	if (m_AudioSource) TimeManager::UnregisterWorldObject(*m_AudioSource);
}

void MovingDoor::CustomEvent(const ::CustomEvent &inEvent)
{
	const std::string &name = inEvent.m_Name;
	Log::Info(name);
	if (name == "MESSAGE_ON") OpendDoor();
	else if (name == "MESSAGE_OFF") CloseDoor();
	else if (name == "MESSAGE_TOGGLE") m_RequestedState = m_RequestedState == RequestedStates::Closed? RequestedStates::Opened : RequestedStates::Closed;
	else if (name == "MESSAGE_ENABLE") SetDoorEnabled(true);
	else if (name == "MESSAGE_DISABLE")
	{
		SetDoorEnabled(false);
		CloseDoor();
	}
	else if (name == "MESSAGE_TRIGGER_ENTER" && m_AutoClose) m_StartAutoCloseTime = 0;
	else if (name == "MESSAGE_TRIGGER_LEAVE" && m_AutoClose) m_StartAutoCloseTime = Clock::Now() + m_AutoCloseAfter;
}

void MovingDoor::SetDoorEnabled(bool inIsEnabled)
{
	m_DoorEnabled = inIsEnabled;
	ShowIcons(m_EnabledDoorIcons, inIsEnabled && m_ActualState == ActualState::Closed);
	ShowIcons(m_DisabledDoorIcons, !inIsEnabled);
	for (const Ref<Renderer> &lamp : m_ColoredDoorRenderers)
		if (lamp) SetTint(*lamp, inIsEnabled? m_EnabledColor : m_DisabledColor);
}

// ---- Moving

void MovingDoor::OnFrame()
{
	if (m_ActualState == ActualState::Openning || m_ActualState == ActualState::Closing)
	{
		if (Clock::Now() >= m_MoveEndTime) EndMove();
		return;
	}
	if (m_RequestedState == RequestedStates::Closed && m_ActualState == ActualState::Closed)
	{
		m_StartAutoCloseTime = 0;
		return;
	}
	if (m_StartAutoCloseTime != 0 && Clock::Now() > m_StartAutoCloseTime)
	{
		m_StartAutoCloseTime = 0;
		CloseDoor();
	}

	if (m_RequestedState == RequestedStates::Closed && m_ActualState == ActualState::Opened) StartClosing();
	else if (m_RequestedState == RequestedStates::Opened && m_ActualState == ActualState::Closed)
	{
		if (m_WaitsLocked) SetDoorEnabled(true);
		if (m_DoorEnabled) StartOpening();
	}
}

void MovingDoor::StartOpening()
{
	m_ActualState = ActualState::Openning;
	PlayClip(1);
	if (m_Portal) m_Portal->Open();
	BarWay(GetObject(), false);
	PlaySound(m_OpeningSound);
	for (const ParticleHolder &effect : m_Particles) StartTask(this, PlayParticles(effect));
	ShowIcons(m_EnabledDoorIcons, false);
}

void MovingDoor::StartClosing()
{
	m_ActualState = ActualState::Closing;
	PlayClip(-1);
	PlaySound(m_ClosingSound);
}

void MovingDoor::PlayClip(float inSpeed)
{
	m_AnimationState->m_Speed = inSpeed;
	m_AnimationState->SetNormalizedTime(inSpeed > 0? 0 : 1);
	m_TargetDoor->Need<Animation>().Play(m_AnimationState->m_Name, EPlay::StopAll);
	m_MoveEndTime = Clock::Now() + m_AnimationState->m_Length;
}

void MovingDoor::EndMove()
{
	if (m_ActualState == ActualState::Openning)
	{
		m_ActualState = ActualState::Opened;
		PlaySound(m_OpenedSound);
		return;
	}
	m_ActualState = ActualState::Closed;
	PlaySound(m_ClosedSound);
	ShowIcons(m_EnabledDoorIcons, m_DoorEnabled);
	if (m_Portal) m_Portal->Close();
	BarWay(GetObject(), true);
}

void MovingDoor::PlaySound(const Res<AudioClip> &inClip)
{
	if (!inClip) return;
	m_AudioSource->m_Clip = inClip;
	m_AudioSource->Play();
}

Task MovingDoor::PlayParticles(ParticleHolder inEffect)
{
	const float duration = inEffect.m_Duration != 0? inEffect.m_Duration : m_AnimationState->m_Length - inEffect.m_DelayAfterStart;
	co_await Seconds(inEffect.m_DelayAfterStart);
	if (inEffect.m_ParticleSystem) inEffect.m_ParticleSystem->Play();
	if (duration < 0) Log::Error("[", GetObject().GetPath(), "] Invalid duration!");
	co_await Seconds(std::max(duration, 0.0f));
	if (inEffect.m_ParticleSystem) inEffect.m_ParticleSystem->Stop();
}
