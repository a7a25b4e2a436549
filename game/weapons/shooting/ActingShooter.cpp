#include "game/weapons/shooting/ActingShooter.h"

void ActingShooter::OnEnabled()
{
	fp_FPSShooter::OnEnabled();
	Begin();
}

void ActingShooter::OnDisabled()
{
	OnUnwieldStarted();
	fp_FPSShooter::OnDisabled();
}

void ActingShooter::OnUnwieldStarted()
{
	m_WantToShoot = false;
	m_ActTaskID.Stop();
}

void ActingShooter::Begin()
{
	m_ActTaskID.Stop();
	// The weapon is inactive while the game leaves the level
	if (GetObject().IsActive()) m_ActTaskID.Start(this, ActLater());
}

Task ActingShooter::ActLater()
{
	co_await NextFrame();													// By the next frame, this is the player's current weapon
	co_await Act();
}
