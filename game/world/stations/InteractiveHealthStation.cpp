#include "game/world/stations/InteractiveHealthStation.h"
#include "engine/core/Clock.h"
#include "game/core/Physics.h"
#include "game/player/AugmentationData.h"
#include "game/player/PlayerIncomingDamage.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/world/pickups/Finds.h"

COMPONENT(InteractiveHealthStation);

static constexpr float cRechargeCheckInterval = 1;							// Seconds
static constexpr float cLeastUse = 5;										// A station that has healed at least this many points of health counts as used

void InteractiveHealthStation::OnCreated()
{
	Station::OnCreated();
	PlayerStatus::OnDeath.Add(this, &InteractiveHealthStation::OnPlayerDeath);
}

void InteractiveHealthStation::OnEnabled()
{
	m_StateTaskID.Start(this, Recharge());
}

void InteractiveHealthStation::OnDisabled()
{
	if (m_State == State::Using) GoOffline();
	m_StateTaskID.Stop();
}

// ---- The player

bool InteractiveHealthStation::CanStart(const Contact &inContact) const
{
	if (m_State != State::Ready || !IsEnabled() || !IsLivingPlayer(inContact)) return false;
	return PlayerStatus::m_Player->GetHP() < PlayerStatus::m_Player->GetMaxHP();
}

void InteractiveHealthStation::OnEntered(const Contact &inContact)
{
	if (!CanStart(inContact)) return;
	++GetMissionStatistic().m_Other.HealChamberUsed;
	StartHealing();
}

void InteractiveHealthStation::OnInside(const Contact &inContact)
{
	if (CanStart(inContact)) StartHealing();
	else if (m_State == State::Using && IsLivingPlayer(inContact)) IncreasePlayerHP();
}

void InteractiveHealthStation::OnLeft(const Contact &inContact)
{
	if (m_State == State::Using && Physics::IsOn(Physics::LayerMask::Player, inContact.GetOther())) GoOffline();
}

void InteractiveHealthStation::OnPlayerDeath()
{
	if (m_State == State::Using) GoOffline();
}

// ---- States

void InteractiveHealthStation::StartHealing()
{
	m_State = State::Using;
	ControllerManager::TakeControls(*this, ControllerManager::Group::Moving);
	PlayerIncomingDamage::m_Shelter = this;
	m_Particles->Play();
	SetFXMaterialColor(m_UsingColor);
	PlaySound(m_StartSound);
	if (!m_LoopSound) return;
	AudioSource &hum = GetObject().Need<AudioSource>();
	hum.m_Clip = m_LoopSound;
	hum.m_IsLooped = true;
	hum.Play();
}

void InteractiveHealthStation::IncreasePlayerHP()
{
	fp_FPSPlayer &player = *PlayerStatus::m_Player;
	const float amount = m_HPS * Clock::Delta() * PlayerStatus::m_Augmentations->HealChamberSpeedMul;
	player.SetHP(player.GetHP() + amount);
	m_RemainingHP -= amount;
	if (player.GetHP() >= player.GetMaxHP() || m_RemainingHP <= 0) GoOffline();
}

/// A player who only runs through the station is hardly healed, so the station stays ready
void InteractiveHealthStation::GoOffline()
{
	const bool wasUsed = m_MaximumHP - m_RemainingHP >= cLeastUse;
	m_State = wasUsed? State::Charging : State::Ready;
	m_BackOnlineTime = Clock::Now() + m_OfflineTime;
	ControllerManager::ReleaseControls(*this);
	if (PlayerIncomingDamage::m_Shelter == this) PlayerIncomingDamage::m_Shelter = { };
	SetFXMaterialColor(wasUsed? m_OfflineColor : m_ReadyColor);
	m_Particles->Stop();
	if (m_LoopSound) GetObject().Need<AudioSource>().m_IsLooped = false;
	if (IsLive()) PlaySound(m_EndSound);
}

Task InteractiveHealthStation::Recharge()
{
	for (;;)
	{
		co_await Seconds(cRechargeCheckInterval);
		if (m_State != State::Charging || Clock::Now() <= m_BackOnlineTime) continue;
		m_State = State::Ready;
		m_RemainingHP = m_MaximumHP;
		SetFXMaterialColor(m_ReadyColor);
	}
}
