#pragma once
#include "tools/pilot/ThreatTracker.h"

class Room;

/// Where the pilot moves in a fight: away from blows, and out of the way of charges and guns. He doesn't see what is behind him
class Footwork
{
public:
	void				NoteRoom();											///< Call it in each frame. He moves backwards only into rooms where he has been
	Vec3				Evade(const ThreatTracker &inThreats);				///< Returns zero when he can stand still
	static bool			WantsToDuck(const ThreatTracker &inThreats);		///< True when the boss's missiles fly above him
	bool				IsHiding() const									{ return m_IsHiding && m_Decided.IsRunning(); }

private:
	static bool			IsInDanger(const ThreatTracker &inThreats);
	bool				IsBlindTowards(const Vec3 &inDirection) const;
	bool				HasBackedIntoSomething() const;
	bool				IsFamiliar(const Vec3 &inFeet) const;
	float				MeasureRoom(const Vec3 &inDirection) const;			///< Returns the distance that he can walk straight on
	float				Rate(const Vec3 &inDirection, const ThreatTracker &inThreats) const;

	std::vector<Ref<Room>> m_VisitedRooms;
	Vec3				m_Direction;
	bool				m_IsHiding = false;									///< He is in cover or on the way there
	PilotTimer			m_Decided, m_MindsWalls;
};
