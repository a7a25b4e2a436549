#pragma once
#include "engine/core/Task.h"

/// Walks from one place to the next and looks around there, for ever
class Patrol : public Component
{
public:
	FIELD(std::vector<Vec3>, m_Stops);
	FIELD(float, m_Speed, 1.45f);											///< Metres a second
	FIELD(float, m_TurnSpeed, 200);											///< Degrees a second
	FIELD(float, m_Rest, 3);												///< Seconds at each stop

private:
	void			OnFirstRun() override									{ StartTask(this, DoRounds()); }
	Task			DoRounds();
	Task			WalkTo(Vec3 inPlace);
};
