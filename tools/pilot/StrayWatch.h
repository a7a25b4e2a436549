#pragma once
#include "tools/pilot/Senses.h"

/// Logs an error for each living player or enemy who stays out of the world: with no floor below him, or in no room
class StrayWatch
{
public:
	void				Update();											///< After each frame

private:
	struct Stray
	{
		Ref<SceneObject> m_Body;
		Vec3			m_FirstPlace;
		int				m_NumChecks = 0;									///< In a row
	};

	std::vector<Stray>	m_Strays;
	double				m_NextCheck = 0;									///< Game time: nobody comes back during a pause
};
