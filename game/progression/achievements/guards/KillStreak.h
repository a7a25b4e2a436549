#pragma once

/// Counts kills and head shots towards two goals. A goal of 0 is off
struct KillStreak
{
	void				Restart()											{ m_KillCounter = m_HeadShotsCounter = 0; }

	/// Returns true when a goal is reached. inHeadShots is the mission's total. A head shot counts at the next kill
	bool AddKill(int inHeadShots)
	{
		++m_KillCounter;
		m_HeadShotsCounter += inHeadShots - m_CurrentHeadShots;
		m_CurrentHeadShots = inHeadShots;
		const bool hasKills = m_KilledGuard > 0 && m_KillCounter >= m_KilledGuard;
		const bool hasHeadShots = m_HeadShotsGuard > 0 && m_HeadShotsCounter >= m_HeadShotsGuard;
		return hasKills || hasHeadShots;
	}

	int					m_KilledGuard = 0, m_HeadShotsGuard = 0;
	int					m_KillCounter = 0, m_HeadShotsCounter = 0;
	/// Number of the mission's head shots that AddKill has counted already, or must not count
	int					m_CurrentHeadShots = 0;
};
