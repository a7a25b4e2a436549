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
	if (GetObject().IsActive()) m_ActTaskID.Start(this, ActLater());		// A warp switches the player's eyes off, even during a change of weapons
}

Task ActingShooter::ActLater()
{
	co_await NextFrame();													// In the next frame the change of weapons is complete
	co_await Act();
}
