#pragma once
#include "engine/core/Math.h"
#include <string>
#include <vector>

/// Goes along with a playthrough, and notes where "Show the way" would point at a wall, or where no way leads to the objective's marker
class WayWatch
{
public:
	void				Update();											///< After each frame

	std::vector<std::string> m_Findings;

private:
	double				m_NextCheck = 0, m_LastGood = 0;
	Vec3				m_Marker;
	bool				m_IsNoted = false;
};
