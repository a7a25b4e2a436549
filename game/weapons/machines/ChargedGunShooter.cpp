#include "game/weapons/machines/ChargedGunShooter.h"
#include "engine/core/Clock.h"
#include "engine/picture/Light.h"
#include "game/core/Common.h"
#include "game/core/time/TimeManager.h"
#include "game/player/rig/fp_FPSPlayer.h"

COMPONENT(MiniGunShooter, .m_Priority = -4);
COMPONENT(RariraShooter, .m_Priority = -4);

using StateObjects::State;

enum ESound { eStart, eStop, eLoop };
static constexpr StateObjects::AudioStateSet::Sound cSounds[] = { { "AS_ChargedGunStart" }, { "AS_ChargedGunStop" }, { "AS_ChargedGunFullSpeedLoop" } };

static constexpr float cRunDownTime = 5;									// Seconds of the player's time from full speed to rest
static constexpr float cSpeedToShoot = 0.98f;
static constexpr float cTurnsPerSecond = 2;									// Turns of the barrels in a second at full speed

// ---- Firing

bool ChargedGunShooter::Fire(fp_FPSPlayer &, bool &outNeedReload)
{
	outNeedReload = !m_IsReloading && AmmoCount() <= 0;
	m_WantToShoot = !m_IsReloading && AmmoCount() > 0;
	return false;
}

void ChargedGunShooter::OnUnwieldStarted()
{
	ActingShooter::OnUnwieldStarted();
	if (IsLive()) GoToState(ChargedGunStates::Off);
}

// ---- While the weapon is in hand

void ChargedGunShooter::OnEnabled()
{
	// Looks for the sounds here, since the weapon's model may be loaded after this component was created
	m_Sounds.Find(*this, cSounds);
	m_Sounds.RegisterPlayerObjects();
	ActingShooter::OnEnabled();
}

void ChargedGunShooter::OnDisabled()
{
	ActingShooter::OnDisabled();
	m_Sounds.Silence();
	m_ChargedGunActualState = ChargedGunStates::Off;
}

Task ChargedGunShooter::Act()
{
	for (m_ActualSpeed = m_TargetSpeed = 0; ; co_await NextFrame())
	{
		GoToState(m_WantToShoot? ChargedGunStates::FullSpeed : ChargedGunStates::Off);
		if (m_WantToShoot && m_ActualSpeed > cSpeedToShoot) FireDueShots();
		UpdateSpeed();
	}
}

void ChargedGunShooter::GoToState(ChargedGunStates inState)
{
	if (std::exchange(m_ChargedGunActualState, inState) == inState) return;
	const bool isOn = inState == ChargedGunStates::FullSpeed;
	SetRotationSpeed(isOn);
	m_Sounds.Turn(isOn? eStart : eStop, State::On);
	m_Sounds.Turn(isOn? eStop : eStart, State::Off);
	m_Sounds.Turn(eLoop, isOn? State::On : State::Off, isOn? (1 - m_ActualSpeed) * m_SpinUpTime : 0);
	if (isOn) m_Sounds.Turn(eStart, State::Off, m_SpinUpTime);
	// At a low speed, the barrels stop soon, so the sound of stopping starts near its end
	else m_Sounds.GoOnFrom(eStop, 1 - m_ActualSpeed);
}

void ChargedGunShooter::UpdateSpeed()
{
	const float seconds = Clock::Delta() * TimeManager::PlayerDeltaTimeMultiplier();
	const float duration = m_TargetSpeed > m_ActualSpeed? std::max(m_SpinUpTime, 0.01f) : cRunDownTime;
	m_ActualSpeed = MoveTowards(m_ActualSpeed, m_TargetSpeed, seconds / duration);
	RotateBy(m_ActualSpeed);
}

// ---- The gun with six barrels

void MiniGunShooter::OnEnabled()
{
	m_MiniGunBoneTransform = Common::FindObjectIn(GetObject(), "minigun_barell", false, true);
	const SceneObject *const glow = Common::FindObjectIn(GetObject(), "Glow", false, true);
	m_Glow = glow != nullptr? glow->Get<Renderer>() : nullptr;
	ChargedGunShooter::OnEnabled();
}

void MiniGunShooter::RotateBy(float inSpeed)
{
	const float seconds = Clock::Delta() * TimeManager::PlayerDeltaTimeMultiplier(), degrees = inSpeed * cTurnsPerSecond * 360 * seconds;
	UpdateHeat(m_WantToShoot && inSpeed > cSpeedToShoot? seconds : -seconds);
	if (m_MiniGunBoneTransform && degrees != 0)
		m_MiniGunBoneTransform->SetLocalRotation(m_MiniGunBoneTransform->GetLocalRotation() * Quat::FromAxis(cForward, degrees));
}

/// Heats the barrels, which glow when they are hot. A negative time cools them
void MiniGunShooter::UpdateHeat(float inSeconds)
{
	static const MaterialValue cTint("_TintColor");
	static constexpr float cHeatsFor = 4, cCoolsFor = 5;
	const float before = std::exchange(m_Heat, Clamp01(m_Heat + inSeconds / (inSeconds > 0? cHeatsFor : cCoolsFor)));
	if (m_Glow && m_Heat != before) m_Glow->GetOwnMaterial().SetColor(cTint, Color(1, 1, 1, 1) * (m_Heat * m_Heat * 0.5f));
}

// ---- The gun with a glowing ring

void RariraShooter::OnEnabled()
{
	m_Ring = Common::FindObjectIn(GetObject(), "Ring", false, true);
	ChargedGunShooter::OnEnabled();
	RotateBy(0);
}

void RariraShooter::RotateBy(float inSpeed)
{
	static const MaterialValue cGlow("_Glow");
	static constexpr float cDimmest = 0.15f, cLight = 0.12f;
	if (!m_Ring) return;
	if (Renderer *const renderer = m_Ring->Get<Renderer>()) renderer->GetOwnMaterial().SetNumber(cGlow, Lerp(cDimmest, 1, inSpeed * inSpeed));
	if (Light *const light = m_Ring->Get<Light>()) light->m_Intensity = cLight * inSpeed;
}
