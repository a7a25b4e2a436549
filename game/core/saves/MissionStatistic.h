#pragma once
#include "game/core/saves/StatisticData.h"

/// Of the mission that is being played. Moments are real seconds since the program started
class MissionStatistic : public StatisticData
{
public:
						MissionStatistic();
	float				GetTimeInMission() const;									///< Without the time in menus

	double				MissionStartTime;
	float				TimeInMenu = 0;
};
