#include "tools/pilot/RouteFollower.h"
#include "game/core/Physics.h"
#include "game/player/rig/fp_FPSController.h"
#include "game/player/rig/fp_FPSPlayer.h"

using namespace Senses;

static constexpr float cCornerReach = 0.3f, cProgress = 0.5f;				// Metres
static constexpr float cDetour = 8;											// Metres. A route that has become longer by this much counts as another route

Vec3 RouteFollower::Steer(const Vec3 &inGoal)
{
	const bool wasInterrupted = !m_InUse.IsRunning();
	m_InUse.Start(0.15);
	if (wasInterrupted)
	{
		m_CheckedPlace = GetFeet();
		m_SnagCheck.Start(1);
	}
	const bool isNewGoal = wasInterrupted || GetDistance(inGoal, m_Goal) > 1.5f;
	if (isNewGoal || !m_Fresh.IsRunning()) Replan(inGoal);
	if (isNewGoal || m_Route.m_Length < m_ShortestLength - cProgress || m_Route.m_Length > m_ShortestLength + cDetour)
	{
		m_ShortestLength = m_Route.m_Length;
		m_LastProgressTime = Now();
	}
	PassCorners();
	return IsAtEnd()? Vec3() : AvoidSnags(Flatten(m_Route.m_Corners[m_Next] - GetFeet()).GetNormalized());
}

Vec3 RouteFollower::GetPointAhead(float inDistance) const
{
	Vec3 at = GetFeet();
	for (size_t i = m_Next; i < m_Route.m_Corners.size() && inDistance > 0; ++i)
	{
		const Vec3 step = (m_Route.m_Corners[i] - at).GetClamped(inDistance);
		at += step;
		inDistance -= step.GetLength() + cNear;
	}
	return at;
}

void RouteFollower::Replan(const Vec3 &inGoal)
{
	m_Goal = inGoal;
	m_Route = m_Planner.Plan(GetFeet(), inGoal);
	m_Next = m_Route.m_Corners.size() > 1? 1 : 0;
	m_Fresh.Start(m_Route.m_IsDirect? 0.5 : 2);
}

void RouteFollower::PassCorners()
{
	const float step = Flatten(GetPlayer().Controller->Velocity()).GetLength() * float(Clock::RealDelta());
	const float reach = std::max(cCornerReach, step);						// The pilot must not turn back to a corner that it passes within one long frame
	while (!IsAtEnd() && GetFlatDistance(m_Route.m_Corners[m_Next], GetFeet()) < reach) ++m_Next;
}

/// Changes the direction when the pilot is stuck, since the route may lead through loose things and bodies. The pilot tries one side, then the other, at first
/// only briefly
Vec3 RouteFollower::AvoidSnags(const Vec3 &inDirection)
{
	const SceneObject *const obstacle = m_Route.m_IsBarred? FindObstacle(inDirection, 1) : nullptr;
	// Most obstacles on this layer are closed doors. The pilot waits for them to open
	if (obstacle != nullptr && obstacle->GetLayer() == Physics::Layers::BigDynamic) return inDirection;
	if (m_SnagCheck.RestartIfDue(0.7) && GetFlatDistance(std::exchange(m_CheckedPlace, GetFeet()), GetFeet()) < 0.3f)
	{
		const double seconds = 0.3 + 0.15 * (m_NumSnags++ % 4);
		m_SideStep.Start(seconds);
		m_SnagCheck.Start(seconds);
	}
	if (!m_SideStep.IsRunning()) return inDirection;
	return cUp.Cross(inDirection) * (m_NumSnags % 2 == 0? 1.0f : -1.0f) + inDirection * 0.2f;
}
