#include "game/progression/modes/SurviveStatistics.h"
#include "engine/core/Clock.h"

COMPONENT(SurviveStatistics, .m_Operations = { OPERATION(SurviveStatistics, IncreaseTime) });

static constexpr float cUrgent = 10, cSoon = 30;							// Seconds left at which the clock changes its colour

static const char *GetUrgencyColor(float inSecondsLeft)
{
	if (inSecondsLeft < cUrgent) return "[FA4646]";
	return inSecondsLeft < cSoon? "[FEEFA4]" : "[DBFEFE]";
}

void SurviveStatistics::IncreaseTime(float inTime)
{
	m_EndTime += inTime;
	TimeUpdater::PingTime(1);
}

Task SurviveStatistics::RunClock()
{
	// Seconds. The display rounds down, so cFirstSecond is added to let the clock start with the full time
	static constexpr double cStep = 0.2, cFirstSecond = 0.9;
	static constexpr int cStepsPerDisplay = 3;
	m_EndTime = Clock::Now() + m_DefaultTime + cFirstSecond;
	for (int step = 0; CanPlay && Clock::Now() < m_EndTime; ++step)
	{
		RemainingTime = float(m_EndTime - Clock::Now());
		if (step % cStepsPerDisplay == 0) TimeUpdater::SetTime(RemainingTime, GetUrgencyColor(RemainingTime));
		co_await Seconds(cStep);
	}
}
