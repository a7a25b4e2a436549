#pragma once
#include "game/core/saves/MissionStatistic.h"
#include <memory>

/// Counts what has happened to the pilot, in all levels and lives
class Tally
{
public:
	void				Update();											///< Call it after each frame
	std::string			GetText() const;

	double				m_Seconds = 0;
	int					m_Kills = 0, m_HitsTaken = 0, m_Deaths = 0, m_RoundsLeft = 0;
	int					m_ShotsFired = 0, m_ShotsHit = 0;

private:
	std::shared_ptr<MissionStatistic> m_Mission;
	StatisticData::Shooting m_Counted;										///< The mission's statistics at the last update
	float				m_Health = 0;
};
