#include "game/presentation/StateObjects.h"
#include "engine/core/Clock.h"
#include "game/core/Common.h"
#include "game/core/time/TimeManager.h"

using namespace StateObjects;

AudioStateObject::AudioStateObject(Component &inOwner, AudioSource &inAudioSource, float inTransitionDuration, bool inFadeOnStart,
	float inPitchMin, float inPitchMax)
	: StateObjectBase(inOwner), m_AudioSource(&inAudioSource), m_TransitionDuration(std::max(inTransitionDuration, 0.001f)), m_FadeOnStart(inFadeOnStart),
	m_PitchMin(inPitchMin), m_PitchMax(inPitchMax), m_Pitch(inAudioSource.m_Pitch) { }

void AudioStateObject::GoToState(State inState, float inDelay)
{
	m_TaskID.Stop();
	m_TaskID.Start(m_Owner.Get(), inState == State::On? TurnOn(this, inDelay) : TurnOff(this, inDelay));
}

void AudioStateObject::GoToStateImmedeitally(State inState)
{
	m_TaskID.Stop();														// Stops an earlier change, which would otherwise replace the new state
	if (!m_AudioSource) return;
	const bool isOn = inState == State::On;
	m_AudioSource->m_Volume = isOn? 1 : 0;
	SetPitch(isOn? m_PitchMax : m_PitchMin);
	if (isOn) m_AudioSource->Play();
	else m_AudioSource->Stop();
}

Task AudioStateObject::TurnOn(Ref<AudioStateObject> inSound, float inDelay)
{
	if (inDelay > 0) co_await TimeManager::WaitForSecondsPlayerCompensated(inDelay);
	if (!inSound || !inSound->m_AudioSource) co_return;
	if (!inSound->IsPlaying())
	{
		inSound->m_AudioSource->m_Volume = inSound->m_FadeOnStart? 0 : 1;
		inSound->m_AudioSource->Play();
		if (!inSound->m_FadeOnStart) co_return;
	}
	const float left = 1 - inSound->m_AudioSource->m_Volume;
	const float pitchPerSecond = left > 0? (inSound->m_PitchMax - inSound->m_Pitch) / left : 0;
	for (; inSound && inSound->IsPlaying() && inSound->m_AudioSource->m_Volume < 1; co_await NextFrame())
		inSound->Step(1 / inSound->m_TransitionDuration, pitchPerSecond);
}

Task AudioStateObject::TurnOff(Ref<AudioStateObject> inSound, float inDelay)
{
	if (inDelay > 0) co_await TimeManager::WaitForSecondsPlayerCompensated(inDelay);
	if (!inSound || !inSound->IsPlaying()) co_return;
	const float volume = inSound->m_AudioSource->m_Volume;
	const float pitchPerSecond = volume > 0? (inSound->m_PitchMin - inSound->m_Pitch) / volume : 0;
	for (; inSound && inSound->IsPlaying() && inSound->m_AudioSource->m_Volume > 0; co_await NextFrame())
		inSound->Step(-1 / inSound->m_TransitionDuration, pitchPerSecond);
	if (inSound && inSound->m_AudioSource) inSound->m_AudioSource->Stop();
}

void AudioStateObject::Step(float inVolumePerSecond, float inPitchPerSecond)
{
	m_AudioSource->m_Volume = Clamp01(m_AudioSource->m_Volume + inVolumePerSecond * Clock::Delta());
	SetPitch(Clamp01(m_Pitch + inPitchPerSecond * Clock::Delta()));
}

void AudioStateObject::SetPitch(float inPitch)
{
	m_Pitch = inPitch;
	TimeManager::SetPitch(*m_AudioSource, inPitch);
}

// ---- Clips

AnimationStateObject::AnimationStateObject(Component &inOwner, Animation &inAnimation, AnimationState &inState, float inTransitionDuration,
	float inSpeedMin, float inSpeedMax)
	: StateObjectBase(inOwner), m_AnimationObject(&inAnimation), m_AnimationState(&inState), m_AnimationName(inState.m_Name),
	m_TransitionDuration(std::max(inTransitionDuration, 0.001f)), m_SpeedMin(inSpeedMin), m_SpeedMax(inSpeedMax) { }

void AnimationStateObject::GoToState(State inState, float inDelay)
{
	m_TaskID.Stop();
	m_TaskID.Start(m_Owner.Get(), Change(this, inState, inDelay));
}

Task AnimationStateObject::Change(Ref<AnimationStateObject> inClip, State inState, float inDelay)
{
	if (inDelay > 0) co_await TimeManager::WaitForSecondsPlayerCompensated(inDelay);
	if (!inClip || !inClip->m_AnimationState) co_return;
	if (!inClip->m_AnimationObject->IsPlaying(inClip->m_AnimationName))
	{
		if (inState == State::Off) co_return;
		inClip->m_AnimationState->m_Speed = 0;
		inClip->m_AnimationObject->Play(inClip->m_AnimationName);
	}
	while (inClip && inClip->m_AnimationState && inClip->Step(inState)) co_await NextFrame();
}

bool AnimationStateObject::Step(State inState)
{
	float &speed = m_AnimationState->m_Speed;
	if (inState == State::On && speed >= m_SpeedMax) return false;
	if (inState == State::Off && speed <= m_SpeedMin)
	{
		m_AnimationObject->Stop(m_AnimationName);
		return false;
	}
	speed = MoveTowards(speed, inState == State::On? m_SpeedMax : m_SpeedMin, Clock::Delta() / m_TransitionDuration);
	return true;
}

// ---- The sounds of a machine

void AudioStateSet::Find(Component &inOwner, std::span<const Sound> inSounds)
{
	m_Sounds.clear();
	for (const Sound &sound : inSounds)
	{
		const SceneObject *const holder = Common::FindObjectIn(inOwner.GetObject(), sound.m_Name, false, true);
		AudioSource *const source = holder != nullptr? holder->Get<AudioSource>() : nullptr;
		std::unique_ptr<AudioStateObject> &state = m_Sounds.emplace_back();
		if (source == nullptr) continue;
		state = std::make_unique<AudioStateObject>(inOwner, *source, sound.m_TransitionDuration, sound.m_FadeOnStart, sound.m_PitchMin, sound.m_PitchMax);
	}
}

void AudioStateSet::Turn(int inSound, State inState, float inDelay) { if (Has(inSound)) m_Sounds[size_t(inSound)]->GoToState(inState, inDelay); }

void AudioStateSet::GoOnFrom(int inSound, float inPart)
{
	AudioSource *const source = Has(inSound)? m_Sounds[size_t(inSound)]->GetSource() : nullptr;
	if (source != nullptr && source->m_Clip) source->SetPosition(source->m_Clip->GetLength() * inPart);
}

void AudioStateSet::RegisterPlayerObjects()
{
	for (const auto &sound : m_Sounds)
		if (sound && sound->GetSource() != nullptr) TimeManager::RegisterPlayerObject(*sound->GetSource(), true);
}

void AudioStateSet::Silence()
{
	for (const auto &sound : m_Sounds)
		if (sound && sound->GetSource() != nullptr)
		{
			TimeManager::UnregisterPlayerObject(*sound->GetSource());
			sound->GoToStateImmedeitally(State::Off);
		}
}
