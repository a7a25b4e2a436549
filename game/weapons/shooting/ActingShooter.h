#pragma once
#include "game/weapons/shooting/fp_FPSShooter.h"

/// Base of weapons that act by themselves: while one is in hand, a task of it runs. Fire only tells that task what the player wants
class ActingShooter : public fp_FPSShooter
{
public:
	void				StopFireing() override								{ m_WantToShoot = false; fp_FPSShooter::StopFireing(); }
	void				OnWielded() override								{ if (!m_ActTaskID.IsRunning()) Begin(); }
	void				OnUnwieldStarted() override;

protected:
	void				OnEnabled() override;
	void				OnDisabled() override;
	virtual Task		Act() = 0;											///< Begins a frame after it was taken in hand, and is stopped when he puts it away

	bool				m_WantToShoot = false;

private:
	void				Begin();
	Task				ActLater();

	TaskID				m_ActTaskID;
};
