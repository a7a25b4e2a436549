#include "tools/pilot/RoutePlanner.h"
#include "engine/paths/PathSeeker.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/picture/Room.h"
#include "game/core/Physics.h"
#include "game/world/devices/Lift_Platform_Component.h"
#include "game/world/devices/ToggleDevice.h"
#include "game/world/devices/InteractiveMiniGameKickDoor.h"
#include "game/world/devices/MovingDoor.h"
#include "game/world/devices/elevtorPatch.h"

static constexpr float cBarredCost = 1000, cRideCost = 15;					// Costs of a locked door and of a ride, in metres of walking
static constexpr float cUnreached = 1e9f;

// ---- Finding doorways and lifts

std::optional<Vec3> RoutePlanner::FindGround(const Vec3 &inNear)
{
	const FoundPath path = PathSeeker::FindNow(inNear, inNear);
	return path.m_Points.empty()? std::nullopt : std::optional(path.m_Points.front());
}

/// Returns places where a lift can be entered: in front of the stop's door, or, if there is no stop, before and behind the platform where there is ground
static std::vector<Vec3> FindLandings(const Vec3 &inStation, const SceneObject &inCabin, const SceneObject *inStop)
{
	if (inStop != nullptr) return { inStation - inStop->GetForward() * 2.7f };
	std::vector<Vec3> landings;
	for (const Vec3 &side : { inCabin.GetForward(), -inCabin.GetForward() })
	{
		const Vec3 beside = inStation + side * 1.7f;
		const std::optional<Vec3> ground = RoutePlanner::FindGround(beside);
		if (ground && GetDistance(*ground, beside) < 0.6f) landings.push_back(*ground);
	}
	return landings;
}

void RoutePlanner::AddRides(LiftRide inRide, SceneObject *inFromStop, SceneObject *inToStop)
{
	for (const Vec3 &entry : FindLandings(inRide.m_From, *inRide.m_Cabin, inFromStop))
		for (const Vec3 &exit : FindLandings(inRide.m_To, *inRide.m_Cabin, inToStop))
		{
			const auto getCallButton = [](SceneObject *inStop) { return inStop != nullptr? inStop->Find("./Call Button") : nullptr; };
			m_Rides.push_back({ inRide.m_Cabin, inRide.m_Button, getCallButton(inFromStop), entry, inRide.m_From, inRide.m_To, exit });
			m_Rides.push_back({ inRide.m_Cabin, inRide.m_Button, getCallButton(inToStop), exit, inRide.m_To, inRide.m_From, entry });
		}
}

void RoutePlanner::Survey()
{
	*this = { };
	for (Doorway *doorway : World::FindAll<Doorway>(EInactive::Include)) m_Doorways.push_back(&doorway->GetObject());
	for (auto *door : World::FindAll<InteractiveMiniGameKickDoor>(EInactive::Include)) m_KickDoors.push_back(&door->GetObject());
	for (Lift_Platform_Component *lift : World::FindAll<Lift_Platform_Component>(EInactive::Include))
	{
		SceneObject &cabin = lift->GetObject();
		const SceneObject *const lower = cabin.Find("../Lower"), *const upper = cabin.Find("../Upper");
		if (lower == nullptr || upper == nullptr) continue;
		const LiftRide ride{ .m_Cabin = &cabin, .m_Button = cabin.Find("./Button"), .m_From = lower->GetPosition(), .m_To = upper->GetPosition() };
		AddRides(ride, cabin.Find("../Lower Stop"), cabin.Find("../Upper Stop"));
	}
	for (LiftMover *mover : World::FindAll<LiftMover>(EInactive::Include))
		if (mover->target && mover->up && mover->down)
			AddRides({ .m_Cabin = mover->target, .m_From = mover->down->GetPosition(), .m_To = mover->up->GetPosition() }, nullptr, nullptr);
}

// ---- Doors

static bool Crosses(const SceneObject &inDoor, const Vec3 &inFrom, const Vec3 &inTo)
{
	static constexpr float cDoorWidth = 2, cMargin = 0.5f, cHalfHeight = 2;
	const Vec3 from = inDoor.GetPose().ToLocal(inFrom), to = inDoor.GetPose().ToLocal(inTo);
	if ((from.z < 0) == (to.z < 0)) return false;
	const Vec3 at = Lerp(from, to, from.z / (from.z - to.z));
	const Doorway *const doorway = inDoor.Get<Doorway>();
	const float width = doorway != nullptr? std::max(doorway->m_Size.x, cDoorWidth) : cDoorWidth;
	return std::abs(at.x) < width / 2 + cMargin && std::abs(at.y) < cHalfHeight;
}

/// Returns the object that closes the doorway now, or null
static SceneObject *FindLeaf(const SceneObject &inDoorway)
{
	const Vec3 from = inDoorway.GetPosition() + inDoorway.GetRight() * 0.3f - inDoorway.GetForward() * 0.5f;
	RayHit hit;
	return PhysicsWorld::Ray(from, inDoorway.GetForward(), 1, 1u << Physics::Layers::BigDynamic, hit)? &hit.m_Collider->GetObject() : nullptr;
}

static bool OpensForPlayer(const SceneObject &inLeaf)
{
	if (const ToggleDevice *const door = inLeaf.GetAbove<ToggleDevice>()) return door->Enabled && door->GetObject().FindBelow("Sensor") != nullptr;
	if (const MovingDoor *const door = inLeaf.GetAbove<MovingDoor>())
		return door->m_DoorEnabled && (door->m_AutoClose || door->m_RequestedState == MovingDoor::RequestedStates::Opened);
	const InteractiveMiniGameKickDoor *const door = inLeaf.GetAbove<InteractiveMiniGameKickDoor>();
	return door != nullptr && door->IsLive();
}

RoutePlanner::Doorways RoutePlanner::FindBarredDoorways() const
{
	Doorways barred;
	for (const Ref<SceneObject> &doorway : m_Doorways)
		if (const SceneObject *const leaf = doorway? FindLeaf(*doorway) : nullptr; leaf != nullptr && !OpensForPlayer(*leaf)) barred.push_back(doorway.Get());
	return barred;
}

SceneObject *RoutePlanner::FindKickDoor(const Vec3 &inFrom, const Vec3 &inTo) const
{
	for (const Ref<SceneObject> &door : m_KickDoors)
		if (door && door->IsActive() && Crosses(*door, inFrom, inTo) && door->Need<InteractiveMiniGameKickDoor>().m_ActualProgress < 1) return door.Get();
	return nullptr;
}

// ---- Routes

Route RoutePlanner::Walk(const Vec3 &inFrom, const Vec3 &inTo, const Doorways &inBarred)
{
	static constexpr float cStorey = 2.4f;
	FoundPath path = PathSeeker::FindNow(inFrom, inTo);
	Route route{ .m_Corners = std::move(path.m_Points) };
	route.m_IsWhole = path.m_IsWhole && std::abs(route.m_Corners.back().y - inTo.y) < cStorey;
	for (size_t i = 1; i < route.m_Corners.size(); ++i)
	{
		const Vec3 &from = route.m_Corners[i - 1], &to = route.m_Corners[i];
		route.m_Length += GetDistance(from, to);
		route.m_IsBarred |= std::ranges::any_of(inBarred, [&](const SceneObject *inDoorway) { return Crosses(*inDoorway, from, to); });
	}
	return route;
}

Route RoutePlanner::Plan(const Vec3 &inFrom, const Vec3 &inTo) const
{
	const Doorways barred = FindBarredDoorways();
	Route direct = Walk(inFrom, inTo, barred);
	if (direct.m_IsWhole && !direct.m_IsBarred) return direct;
	direct.m_IsDirect = false;
	const Route joined = Search(inFrom, inTo, barred);
	return joined.m_IsWhole? joined : direct;
}

namespace
{
	struct RouteNode
	{
		Vec3			m_Place;
		const LiftRide *m_Ride = nullptr;									///< The ride that starts at this node, if any. The next node is its exit
		float			m_Cost = cUnreached;
		Route			m_Route;											///< The route from the start to this node
		bool			m_IsClosed = false;
	};
}

static Route Join(Route inFirst, const Route &inSecond)
{
	if (!inFirst.m_Ride)
	{
		inFirst.m_Corners.insert(inFirst.m_Corners.end(), inSecond.m_Corners.begin(), inSecond.m_Corners.end());
		inFirst.m_Ride = inSecond.m_Ride;
	}
	inFirst.m_Length += inSecond.m_Length;
	inFirst.m_IsBarred |= inSecond.m_IsBarred;
	return inFirst;
}

static void Relax(const RouteNode &inFrom, const Route &inLeg, RouteNode &ioTo)
{
	const float cost = inFrom.m_Cost + inLeg.m_Length + (inLeg.m_IsBarred? cBarredCost : 0);
	if (!inLeg.m_IsWhole || cost >= ioTo.m_Cost - 0.01f) return;
	ioTo.m_Cost = cost;
	ioTo.m_Route = Join(inFrom.m_Route, inLeg);
}

static Route GetLeg(const LiftRide &inRide)
{
	const Lift_Platform_Component *const lift = inRide.m_Cabin->Get<Lift_Platform_Component>();
	const bool isAway = !inRide.m_CallButton && GetDistance(inRide.m_Cabin->GetPosition(), inRide.m_From) > 0.5f;
	return { .m_Ride = inRide, .m_Length = cRideCost, .m_IsWhole = true, .m_IsBarred = isAway || (lift != nullptr && !lift->Enabled) };
}

/// Searches the best route with A*. Its nodes are the start, the goal and the ends of all rides. If some doorways are barred, the other doorways are nodes, too
Route RoutePlanner::Search(const Vec3 &inFrom, const Vec3 &inTo, const Doorways &inBarred) const
{
	std::vector<RouteNode> nodes{ { .m_Place = inTo }, { .m_Place = inFrom, .m_Cost = 0, .m_Route = { .m_IsWhole = true, .m_IsDirect = false } } };
	for (const LiftRide &ride : m_Rides)
		if (ride.m_Cabin) nodes.insert(nodes.end(), { { .m_Place = ride.m_Entry, .m_Ride = &ride }, { .m_Place = ride.m_Exit } });
	for (const Ref<SceneObject> &doorway : m_Doorways)
		if (!inBarred.empty() && doorway && std::ranges::count(inBarred, doorway.Get()) == 0) nodes.push_back({ .m_Place = doorway->GetPosition() - cUp });

	const auto getEstimate = [&](const RouteNode &inNode) { return inNode.m_IsClosed? cUnreached : inNode.m_Cost + GetDistance(inNode.m_Place, inTo); };
	for (;;)
	{
		const auto best = std::ranges::min_element(nodes, { }, getEstimate);
		if (best == nodes.begin() || getEstimate(*best) >= cUnreached) return nodes.front().m_Route;
		best->m_IsClosed = true;
		if (best->m_Ride != nullptr) Relax(*best, GetLeg(*best->m_Ride), *(best + 1));
		for (RouteNode &next : nodes)
			if (!next.m_IsClosed && best->m_Cost + GetDistance(best->m_Place, next.m_Place) < next.m_Cost)
				Relax(*best, Walk(best->m_Place, next.m_Place, inBarred), next);
	}
}
