#pragma once
#include "tools/pilot/Senses.h"
#include <optional>

/// One way to ride a lift, a hoist or a ferry
struct LiftRide
{
	Ref<SceneObject>	m_Cabin;
	Ref<SceneObject>	m_Button, m_CallButton;								///< None where it starts by itself, or can't be called
	Vec3				m_Entry, m_From, m_To, m_Exit;						///< The ground before it, its two stations, the ground behind it
};

struct Route
{
	std::vector<Vec3>	m_Corners;											///< Up to the goal, or to the first lift
	std::optional<LiftRide> m_Ride;
	float				m_Length = 0;										///< To the goal
	bool				m_IsWhole = false;									///< Otherwise it leads as near as the ground does
	bool				m_IsBarred = false;									///< It leads through a door that won't open for him now
	bool				m_IsDirect = true;									///< It was found by one search of the ground
};

/// Finds routes through a level. The walkable ground knows neither locked doors nor lifts, so where its way fails, ways between doorways and lifts are joined
class RoutePlanner
{
public:
	void				Survey();											///< Finds the level's doorways and lifts
	Route				Plan(const Vec3 &inFrom, const Vec3 &inTo) const;
	Route				PlanDirect(const Vec3 &inFrom, const Vec3 &inTo) const	{ return Walk(inFrom, inTo, FindBarredDoorways()); }
	const std::vector<LiftRide> &GetRides() const							{ return m_Rides; }
	SceneObject *		FindKickDoor(const Vec3 &inFrom, const Vec3 &inTo) const;	///< A jammed one between the two

	static std::optional<Vec3> FindGround(const Vec3 &inNear);				///< The nearest place to stand

private:
	using Doorways = std::vector<const SceneObject *>;

	void				AddRides(LiftRide inRide, SceneObject *inFromStop, SceneObject *inToStop);
	Doorways			FindBarredDoorways() const;
	static Route		Walk(const Vec3 &inFrom, const Vec3 &inTo, const Doorways &inBarred);
	Route				Search(const Vec3 &inFrom, const Vec3 &inTo, const Doorways &inBarred) const;

	std::vector<Ref<SceneObject>> m_Doorways, m_KickDoors;
	std::vector<LiftRide> m_Rides;
};
