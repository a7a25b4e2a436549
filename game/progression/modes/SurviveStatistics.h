#pragma once
#include "game/progression/modes/ArenaStatistics.h"

/// The score of a survival run, and its clock, which counts down
class SurviveStatistics : public ArenaStatistics
{
public:
	FIELD(float, m_DefaultTime, 120);										///< Seconds of a run
	FIELD(float, RemainingTime);											///< Seconds. It keeps its last value when the clock stops

	void				IncreaseTime(float inTime);							///< An operation for events of a level. No arena uses it yet

private:
	TimeUpdater::ViewMode GetViewMode() const override						{ return TimeUpdater::ViewMode::Survive; }
	Task				RunClock() override;

	double				m_EndTime = 0;
};
