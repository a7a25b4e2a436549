#pragma once
#include "tools/pilot/Senses.h"

/// Logs an error for each living player or enemy, except turrets, that stays outside of the level: without a floor below it, or in no room
class StrayWatch
{
public:
	void				Update();											///< Call it after each frame

private:
	struct Stray
	{
		Ref<SceneObject> m_Body;
		Vec3			m_FirstPlace;
		int				m_NumChecks = 0;									///< Failed checks in a row
	};

	std::vector<Stray>	m_Strays;
	/// Game time of the next check. Pauses don't count, since no enemy can come back during a pause
	double				m_NextCheck = 0;
};
