#pragma once
#include "tools/pilot/ThreatTracker.h"

class Room;

/// Where the pilot steps in a fight: away from blows, out of the line of a charge or a gun. He doesn't see what is behind him
class Footwork
{
public:
	void				NoteRoom();											///< Each frame: he backs only into rooms where he has been
	Vec3				Evade(const ThreatTracker &inThreats);				///< Zero when he may stand still
	static bool			WantsToDuck(const ThreatTracker &inThreats);		///< Under the boss's missiles
	bool				IsHiding() const									{ return m_IsHiding && m_Decided.IsRunning(); }

private:
	static bool			IsInDanger(const ThreatTracker &inThreats);
	bool				IsBlindTowards(const Vec3 &inDirection) const;
	bool				HasBackedIntoSomething() const;
	bool				IsFamiliar(const Vec3 &inFeet) const;
	float				MeasureRoom(const Vec3 &inDirection) const;			///< How far he can walk straight on
	float				Rate(const Vec3 &inDirection, const ThreatTracker &inThreats) const;

	std::vector<Ref<Room>> m_VisitedRooms;
	Vec3				m_Direction;
	bool				m_IsHiding = false;									///< In cover, or on his way there
	PilotTimer			m_Decided, m_MindsWalls;
};
