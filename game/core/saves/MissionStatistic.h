#pragma once
#include "game/core/saves/StatisticData.h"

/// The statistics of the running mission. MissionStartTime is in real seconds since the program's start
class MissionStatistic : public StatisticData
{
public:
						MissionStatistic();
	float				GetTimeInMission() const;									///< Real seconds since the mission's start, without TimeInMenu

	double				MissionStartTime;
	/// Seconds that the player was in the pause menu or in other programs, or waited for a load
	double				TimeInMenu = 0;
};
