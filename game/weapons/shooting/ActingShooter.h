#pragma once
#include "game/weapons/shooting/fp_FPSShooter.h"

/// Base of weapons with a task that runs while the weapon is in hand. Fire only tells the task what the player wants
class ActingShooter : public fp_FPSShooter
{
public:
	void				StopFireing() override								{ m_WantToShoot = false; fp_FPSShooter::StopFireing(); }
	void				OnWielded() override								{ if (!m_ActTaskID.IsRunning()) Begin(); }
	void				OnUnwieldStarted() override;

protected:
	void				OnEnabled() override;
	void				OnDisabled() override;
	virtual Task		Act() = 0;									///< Starts one frame after the weapon was taken in hand, and is stopped when it is put away

	bool				m_WantToShoot = false;

private:
	void				Begin();
	Task				ActLater();

	TaskID				m_ActTaskID;
};
