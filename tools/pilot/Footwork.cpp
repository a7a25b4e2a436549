#include "tools/pilot/Footwork.h"
#include "engine/paths/PathSeeker.h"
#include "tools/pilot/PilotControls.h"

using namespace Senses;

static constexpr float cSafeDistance = 4.5f, cLookAhead = 4;				// Metres
static constexpr int cNumDirections = 12;

static bool IsKnown(const Threat &inThreat) { return inThreat.m_JustSeen.IsRunning() && Now() >= inThreat.m_InSightSince + PilotControls::cReactionTime; }
static bool StrikesFromAfar(const Threat &inThreat) { return inThreat.m_Shoots || inThreat.m_IsCharging; }

/// How far he can walk straight on
static float MeasureRoom(const Vec3 &inDirection)
{
	float room = 0;
	for (float distance : { cLookAhead / 4, cLookAhead / 2, cLookAhead })
	{
		const Vec3 end = GetFeet() + inDirection * distance;
		const FoundPath path = PathSeeker::FindNow(GetFeet(), end);
		if (!path.m_IsWhole || GetFlatDistance(path.m_Points.back(), end) > 0.3f || std::abs(path.m_Points.back().y - end.y) > distance) break;
		if (path.m_Points.size() > 3 || FindObstacle(inDirection, distance) != nullptr) break;
		room = distance;
	}
	return room;
}

bool Footwork::IsInDanger(const ThreatTracker &inThreats)
{
	const auto isDangerous = [](const Threat &inThreat) { return IsKnown(inThreat) && (inThreat.m_Distance < cSafeDistance || StrikesFromAfar(inThreat)); };
	return std::ranges::any_of(inThreats.GetAll(), isDangerous);
}

float Footwork::Rate(const Vec3 &inDirection, const ThreatTracker &inThreats) const
{
	const float room = MeasureRoom(inDirection);
	if (room == 0) return -1000;
	float rating = 0.3f * room + 0.4f * inDirection.Dot(m_Direction);
	for (const Threat &threat : inThreats.GetAll())
	{
		if (!IsKnown(threat)) continue;
		for (float distance : { 0.8f, room * 0.7f }) rating -= 3 / std::max(0.3f, GetDistance(GetFeet() + inDirection * distance, threat.m_Feet) - 0.5f);
		if (StrikesFromAfar(threat)) rating += 2 * std::abs(inDirection.Cross(Flatten(threat.m_Feet - GetFeet()).GetNormalized()).y);
	}
	return rating;
}

Vec3 Footwork::Evade(const ThreatTracker &inThreats)
{
	if (!m_Decided.RestartIfDue(0.2)) return m_Direction;
	if (!IsInDanger(inThreats)) return m_Direction = { };
	Vec3 best;
	float bestRating = -1000;
	for (int i = 0; i < cNumDirections; ++i)
	{
		const Vec3 direction = Quat::FromAxis(cUp, 360.0f * float(i) / cNumDirections) * cForward;
		const float rating = Rate(direction, inThreats);
		if (rating <= bestRating) continue;
		best = direction;
		bestRating = rating;
	}
	return m_Direction = best;
}
