#include "engine/sound/Muffling.h"
#include "engine/core/Clock.h"
#include "engine/physics/PhysicsWorld.h"

static constexpr double cBetweenLooks = 0.15;								// Seconds
static constexpr float cPace = 4;											// How much the muffling can change in a second
// Metres by which a source may count as higher, so that sounds on the floor are heard over low things
static constexpr float cOverLowThings = 1.2f;

/// Looks for walls on a line from the source to the ears. A line doesn't hit the thing in which it begins, so a machine doesn't hide its own hum
static bool IsHidden(Vec3 inSource, const Vec3 &inEars, LayerSet inWalls)
{
	inSource.y = std::clamp(inEars.y, inSource.y, inSource.y + cOverLowThings);
	RayHit hit;
	return PhysicsWorld::Line(inSource, inEars, inWalls, hit);
}

float Muffling::Follow(const Vec3 &inSource, const Vec3 &inEars, LayerSet inWalls)
{
	const double now = Clock::SinceStart();
	if (m_FollowedAt == now) return m_Amount;								// Another clip of the same source has updated the amount in this frame
	const bool isNew = now - std::exchange(m_FollowedAt, now) > cBetweenLooks;
	if (isNew || now - m_LookedAt >= cBetweenLooks)
	{
		m_LookedAt = now;
		m_IsHidden = IsHidden(inSource, inEars, inWalls);
	}
	const float wanted = m_IsHidden? 1 : 0;
	m_Amount = isNew? wanted : MoveTowards(m_Amount, wanted, cPace * float(Clock::SteadyDelta()));
	return m_Amount;
}
