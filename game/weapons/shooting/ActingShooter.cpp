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
	if (GetObject().IsActive()) m_ActTaskID.Start(this, ActLater());		// A warp switches the eyes off, also in the middle of a switch
}

Task ActingShooter::ActLater()
{
	co_await NextFrame();													// Until then the switch of weapons is complete
	co_await Act();
}
