#include "game/core/saves/MissionStatistic.h"
#include "engine/core/Clock.h"

MissionStatistic::MissionStatistic() : MissionStartTime(Clock::SinceStart()) { }
float MissionStatistic::GetTimeInMission() const { return float(Clock::SinceStart() - MissionStartTime - TimeInMenu); }
