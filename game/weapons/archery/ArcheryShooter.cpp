#include "game/weapons/archery/ArcheryShooter.h"
#include "engine/core/Clock.h"
#include "game/core/time/TimeManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/inventory/Inventory.h"

static constexpr double cCheckInterval = 0.8;								// Seconds between two attempts to reload
static constexpr float cReadyAfter = 0.9f;									// Fraction of an animation after which the next reload or shot can begin

// ---- The player's requests

bool ArcheryShooter::Fire(fp_FPSPlayer &, bool &outNeedReload)
{
	outNeedReload = false;
	m_WantToShoot = !m_IsReloading && !HasJustShot() && m_AmmoCount > 0;
	return false;
}

/// Returns 0 unless a reload starts, since any other result makes the player wait for the reload's end
int ArcheryShooter::Reload(int inRounds)
{
	if (!IsEmpty() || m_AmmoCount > 0 || Clock::Now() <= m_NextCheck) return 0;
	m_NextCheck = Clock::Now() + cCheckInterval;
	return ActingShooter::Reload(inRounds);
}

/// Stops the task Act and any reload. The task starts again when the player next takes the weapon in hand
void ArcheryShooter::StopAnimations()
{
	OnUnwieldStarted();
	m_ReloadTaskID.Stop();
	if (m_IsReloading) FinishReloading();
}

// ---- Functions for the states of bow and crossbow

bool ArcheryShooter::Load() { return m_AmmoCount > 0 || m_IsReloading || Reload(1) > 0; }

void ArcheryShooter::Play(AnimationState *ioState)
{
	if (ioState == nullptr) return;
	m_AnimationObject->Stop();
	PlayClip(ioState, ReloadSpeed);
}

void ArcheryShooter::ShowEndOf(AnimationState *ioState)
{
	Play(ioState);
	if (ioState != nullptr) ioState->SetNormalizedTime(1);
}

void ArcheryShooter::PlaySound(const Res<AudioClip> &inSound)
{
	if (!m_ReloadAudioSource) return;
	m_ReloadAudioSource->Stop();
	m_ReloadAudioSource->m_Clip = inSound;
	m_ReloadAudioSource->Play();
}

void ArcheryShooter::PreventFiringDuring(const AnimationState *inState)
{
	if (inState != nullptr) PreventFiring(inState->m_Length / ReloadSpeed * cReadyAfter);
}

bool ArcheryShooter::Shoot()
{
	SetNextAllowedFireTime(Clock::Now());
	bool needsReload = false;
	if (!m_Owner || !fp_FPSShooter::Fire(*m_Owner, needsReload)) return false;
	// The animation of a shot is played as fast as a reload, since in the bow's animation the hand already reaches for the next arrow
	PlayClip(m_AnimationShoot.Get(), ReloadSpeed);
	if (m_ReloadAudioSource) m_ReloadAudioSource->Stop();
	return true;
}

bool ArcheryShooter::IsOverShot() const { return HasEnded(m_AnimationShoot.Get(), cReadyAfter); }

void ArcheryShooter::StopAiming()
{
	if (m_Owner) m_Owner->SetState("Zoom", false);
	TellZoom(false);
}

void ArcheryShooter::TellZoom(bool inIsZoomed) { if (PlayerStatus::m_Inventory) PlayerStatus::m_Inventory->UpdateZoomCurrentWeapon(inIsZoomed); }
