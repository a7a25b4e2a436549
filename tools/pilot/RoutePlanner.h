#pragma once
#include "tools/pilot/Senses.h"
#include <optional>

/// A ride with a lift, a hoist or a ferry in one direction
struct LiftRide
{
	Ref<SceneObject>	m_Cabin;
	/// m_Button is null if the lift starts by itself, m_CallButton if the lift can't be called
	Ref<SceneObject>	m_Button, m_CallButton;
	Vec3				m_Entry, m_From, m_To, m_Exit;						///< Where the pilot waits, the lift's two stations, and where the pilot gets out
};

struct Route
{
	std::vector<Vec3>	m_Corners;											///< The corners lead to the goal, or to the first lift
	std::optional<LiftRide> m_Ride;
	float				m_Length = 0;										///< Length of the whole route
	bool				m_IsWhole = false;									///< If false, the route only leads as near to the goal as possible
	bool				m_IsBarred = false;									///< True if the route leads through a door or a lift that the player can't use now
	bool				m_IsDirect = true;									///< False if a single search of the walkable ground wasn't enough
};

/// Finds routes through a level. A search of the walkable ground knows no lifts, and not which doors are locked. If its route is incomplete or leads through a
/// locked door, routes between doorways and lifts are combined
class RoutePlanner
{
public:
	void				Survey();											///< Finds the level's doorways, jammed doors and lifts
	Route				Plan(const Vec3 &inFrom, const Vec3 &inTo) const;
	Route				PlanDirect(const Vec3 &inFrom, const Vec3 &inTo) const	{ return Walk(inFrom, inTo, FindBarredDoorways()); }
	const std::vector<LiftRide> &GetRides() const							{ return m_Rides; }
	SceneObject *		FindKickDoor(const Vec3 &inFrom, const Vec3 &inTo) const;	///< Returns a jammed door between the two points, or null

	static std::optional<Vec3> FindGround(const Vec3 &inNear);				///< Returns the nearest place to stand

private:
	using Doorways = std::vector<const SceneObject *>;

	void				AddRides(LiftRide inRide, SceneObject *inFromStop, SceneObject *inToStop);
	Doorways			FindBarredDoorways() const;
	static Route		Walk(const Vec3 &inFrom, const Vec3 &inTo, const Doorways &inBarred);
	Route				Search(const Vec3 &inFrom, const Vec3 &inTo, const Doorways &inBarred) const;

	std::vector<Ref<SceneObject>> m_Doorways, m_KickDoors;
	std::vector<LiftRide> m_Rides;
};
