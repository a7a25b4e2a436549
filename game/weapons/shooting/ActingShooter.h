#pragma once
#include "game/weapons/shooting/fp_FPSShooter.h"

/// Base of weapons with a task that runs while the weapon is in hand. Some weapons shoot in this task. Then Fire only tells the task what the player wants
class ActingShooter : public fp_FPSShooter
{
public:
	void				StopFireing() override								{ m_WantToShoot = false; fp_FPSShooter::StopFireing(); }
	void				OnWielded() override								{ if (!m_ActTaskID.IsRunning()) Begin(); }
	void				OnUnwieldStarted() override;

protected:
	void				OnEnabled() override;
	void				OnDisabled() override;
	/// Starts one frame after the weapon was taken in hand, and is stopped when the weapon is put away
	virtual Task		Act() = 0;

	bool				m_WantToShoot = false;

private:
	void				Begin();
	Task				ActLater();

	TaskID				m_ActTaskID;
};
