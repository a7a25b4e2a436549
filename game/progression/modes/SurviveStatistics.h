#pragma once
#include "game/progression/modes/ArenaStatistics.h"

/// The score of a survival run, and its clock, which counts down
class SurviveStatistics : public ArenaStatistics
{
public:
	FIELD(float, m_DefaultTime, 120);										///< Seconds of a run
	FIELD(float, RemainingTime);											///< Seconds until the run ends. The value stays when the clock stops

	void				IncreaseTime(float inTime);							///< Adds seconds to the run. Events of a level can call it, but no arena does

private:
	TimeUpdater::ViewMode GetViewMode() const override						{ return TimeUpdater::ViewMode::Survive; }
	Task				RunClock() override;

	double				m_EndTime = 0;
};
