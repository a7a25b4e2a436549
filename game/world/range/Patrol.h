#pragma once
#include "engine/core/Task.h"
#include "engine/paths/PathSeeker.h"

/// Finds its way from one place to the next and looks around there, for ever
class Patrol : public Component
{
public:
	FIELD(std::vector<Vec3>, m_Stops);
	FIELD(std::string, m_WalkClip, "Walk");									///< Its pace is the speed
	FIELD(std::string, m_StandClip, "Stand");
	FIELD(float, m_Speed, 1.45f);											///< Metres a second, for clips that tell no pace
	FIELD(float, m_TurnSpeed, 200);											///< Degrees a second
	FIELD(float, m_Rest, 3);												///< Seconds at each stop

private:
	void			OnFirstRun() override;
	void			SeekNext();
	void			OnPath(FoundPath &inPath)								{ StartTask(this, Follow(inPath.m_Points)); }
	Task			Follow(std::vector<Vec3> inCorners);
	Task			WalkTo(Vec3 inPlace, float inSpeed);

	size_t			m_Next = 0;
};
