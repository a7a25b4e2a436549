#include "game/world/triggers/TriggerTargets.h"
#include "engine/animation/Animation.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/Light.h"
#include "engine/sound/AudioSource.h"
#include "game/core/time/TimeManager.h"
#include "game/enemies/spawning/EmitterBase.h"
#include "game/world/Wiring.h"

static constexpr float cSmallestRange = 0.1f;								// Metres; the smallest range of a light that is scaled by nearness

TriggerTargets::TriggerTargets(const TriggerSensor &inSensor) : m_Sensor(inSensor)
{
	for (const Ref<Light> &light : inSensor.m_Lights) m_OrigRanges.push_back(light? light->m_Range : 0);
	for (size_t i = 0; i < inSensor.m_EmitterHolder.m_Emitters.size(); ++i) m_WantEmit.push_back(std::make_shared<bool>());
}

void TriggerTargets::Drive(const Order &inOrder)
{
	const auto keepAlive = shared_from_this();								// A target may switch the sensor off, which would destroy this object
	for (const Ref<Animation> &animation : m_Sensor.m_Animation)
		if (animation) DriveAnimation(*animation, inOrder);
	for (const Ref<AudioSource> &source : m_Sensor.m_Audio)
		if (source) DriveSound(*source, inOrder);
	for (const Ref<OneShotBehaviour> &changer : m_Sensor.m_MusicChangers)
		if (changer) DriveBehaviour(*changer, inOrder);
	for (size_t i = 0; i < m_WantEmit.size(); ++i) DriveEmitter(i, inOrder);
	for (size_t i = 0; i < m_OrigRanges.size(); ++i) DriveLight(i, inOrder);
	for (const Ref<ParticleSystem> &system : m_Sensor.m_Particle)
		if (system && inOrder.Starts(Regime::OneShot)) system->Emit(1);
	for (const Ref<ParticleSystem> &system : m_Sensor.m_ParticleSystem)
		if (system) DriveParticles(*system, inOrder);
	for (const Ref<OneShotBehaviour> &other : m_Sensor.m_Others)
		if (other) DriveBehaviour(*other, inOrder);
	SendMessages(inOrder);
}

bool TriggerTargets::MarkPlayed(Component &inTarget)
{
	if (std::ranges::find(m_Played, &inTarget, &Ref<Component>::Get) != m_Played.end()) return false;
	m_Played.emplace_back(&inTarget);
	return true;
}

void TriggerTargets::DriveAnimation(Animation &ioAnimation, const Order &inOrder)
{
	AnimationState *const state = ioAnimation.GetDefault();
	if (state == nullptr) return;

	const bool loops = inOrder.Starts(Regime::OnOff) || inOrder.Is(Regime::Speed);
	if (loops && !ioAnimation.IsPlaying())
	{
		state->m_WrapMode = EWrapMode::Loop;
		ioAnimation.Play();
	}
	if (inOrder.Is(Regime::OnOff)) state->m_Speed = inOrder.m_IsOn? 1 : 0;
	if (inOrder.Is(Regime::Speed)) state->m_Speed = inOrder.m_Speed;
	if (inOrder.Starts(Regime::OneShot) && MarkPlayed(ioAnimation)) ioAnimation.Play();
	if (inOrder.Is(Regime::Direction))
	{
		state->m_Speed = inOrder.m_IsOn? 1 : -1;
		if (!ioAnimation.IsPlaying()) ioAnimation.Play();					// A clip that is played backwards from time 0 starts at its end
	}
}

void TriggerTargets::DriveSound(AudioSource &ioSource, const Order &inOrder)
{
	const bool plays = inOrder.Starts(Regime::OnOff) || (inOrder.Starts(Regime::OneShot) && MarkPlayed(ioSource));
	if (plays)
	{
		TimeManager::RegisterWorldObject(ioSource, false);
		ioSource.Play();
	}
	else if (inOrder.Is(Regime::OnOff))
	{
		ioSource.Stop();
		TimeManager::UnregisterWorldObject(ioSource);
	}
}

void TriggerTargets::DriveBehaviour(OneShotBehaviour &ioBehaviour, const Order &inOrder)
{
	if (inOrder.Is(Regime::OnOff)) ioBehaviour.SetEnabled(inOrder.m_IsOn);
	if (inOrder.Starts(Regime::OneShot) && MarkPlayed(ioBehaviour)) ioBehaviour.DoOneShot();
}

static Task EnableEmitterDelayed(Ref<EmitterBase> inEmitter, float inDelay, std::shared_ptr<bool> inWantEmit)
{
	co_await Seconds(inDelay);
	if (*inWantEmit) inEmitter->SetEnabled(true);
}

static Task DoOneShotEmitterDelayed(Ref<EmitterBase> inEmitter, float inDelay, std::shared_ptr<bool> inWantEmit)
{
	co_await Seconds(inDelay);
	if (*inWantEmit) inEmitter->DoOneShot();
}

/// Controls an emitter. Switching it off only cancels requests that still wait; a running emitter goes on
void TriggerTargets::DriveEmitter(size_t inIndex, const Order &inOrder)
{
	const Ref<EmitterBase> &emitter = m_Sensor.m_EmitterHolder.m_Emitters[inIndex];
	if (!emitter) return;
	const std::shared_ptr<bool> &wantEmit = m_WantEmit[inIndex];
	const float delay = float(inIndex) * m_Sensor.m_EmitterHolder.m_DelayBetweenEmits;

	if (inOrder.Starts(Regime::OnOff) || inOrder.Starts(Regime::On))
	{
		*wantEmit = true;
		MarkPlayed(*emitter);
		StartTask(emitter.Get(), EnableEmitterDelayed(emitter, delay, wantEmit));
	}
	else if (inOrder.Starts(Regime::OneShot) && MarkPlayed(*emitter))
	{
		*wantEmit = true;
		StartTask(emitter.Get(), DoOneShotEmitterDelayed(emitter, delay, wantEmit));
	}
	else if (inOrder.Is(Regime::OnOff) || inOrder.Starts(Regime::Off))
		*wantEmit = false;
}

void TriggerTargets::DriveLight(size_t inIndex, const Order &inOrder)
{
	Light *const light = m_Sensor.m_Lights[inIndex].Get();
	if (light == nullptr) return;
	if (inOrder.Is(Regime::OnOff)) light->SetEnabled(inOrder.m_IsOn);
	if (!inOrder.Is(Regime::Speed)) return;
	light->SetEnabled(inOrder.m_Speed > 0);
	if (inOrder.m_Speed > 0) light->m_Range = std::max(m_OrigRanges[inIndex] * inOrder.m_Speed, cSmallestRange);
}

void TriggerTargets::DriveParticles(ParticleSystem &ioSystem, const Order &inOrder)
{
	if (inOrder.Starts(Regime::OnOff) || inOrder.Starts(Regime::OneShot)) ioSystem.Play();
	else if (inOrder.Is(Regime::OnOff)) ioSystem.Stop();
}

void TriggerTargets::SendMessages(const Order &inOrder) const
{
	const auto send = [this](std::string_view inName) { SendBehaviourMessage(m_Sensor, inName, m_Sensor.m_FlowObjects); };
	if (inOrder.Starts(Regime::OnOff) || inOrder.Starts(Regime::On)) send("MESSAGE_ON");
	else if (inOrder.Is(Regime::OnOff) || inOrder.Starts(Regime::Off)) send("MESSAGE_OFF");
	else if (inOrder.Starts(Regime::OneShot)) send("MESSAGE_ONESHOT");
}
