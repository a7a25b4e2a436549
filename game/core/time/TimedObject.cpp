#include "game/core/time/TimedObject.h"
#include "game/core/time/TimeManager.h"
#include "engine/core/Clock.h"
#include <limits>

static constexpr double cForEver = std::numeric_limits<float>::max();
static constexpr double cSame = 1e-6;									// A tolerance: durations are written as floats, and the sum of many frames has an error

TimedObject::TimedObject(EClock inClock) : m_Duration(0), m_Clock(inClock) { m_Deadline = (inClock == EClock::Game? 0 : GetClock()) - 0.001; }
TimedObject::TimedObject(EClock inClock, double inDuration) : m_Duration(inDuration), m_Clock(inClock) { m_Deadline = GetClock() + inDuration; }
TimedObjectInfinite::TimedObjectInfinite() : TimedObject(EClock::None, cForEver) { }

double TimedObject::GetClock() const
{
	switch (m_Clock)
	{
	case EClock::Real:		return TimeManager::m_RealTime;
	case EClock::Player:	return TimeManager::m_PlayerTime;
	case EClock::Game:		return Clock::Now();
	case EClock::None:		break;
	}
	return 0;
}

double TimedObject::GetTimeLeft() const { return m_Deadline - GetClock(); }

double TimedObject::Value() const
{
	switch (m_Clock)
	{
	case EClock::Real:		return Clock::Now() + GetTimeLeft() * TimeManager::m_WorldTimeActual;
	case EClock::Player:	return Clock::Now() + GetTimeLeft() * TimeManager::m_WorldTimeActual / TimeManager::m_PlayerTimeActual;
	case EClock::Game:
	case EClock::None:		break;
	}
	return m_Deadline;
}

double TimedObject::operator - (double inGameTime) const
{
	const double left = Value() - inGameTime;
	return std::abs(left) < cSame? 0 : left;
}

double TimedObject::ComputeNormalizedBy(double inDuration) const
{
	if (m_Clock == EClock::None) return 0;
	return m_Clock == EClock::Game? (m_Duration - GetTimeLeft()) / inDuration : 1 - GetTimeLeft() / inDuration;
}

double TimedObject::Normalized01() const { return m_Duration > 0? std::clamp(Normalized(), 0.0, 1.0) : 1; }
