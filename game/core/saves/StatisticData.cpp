#include "game/core/saves/StatisticData.h"
#include <algorithm>

/// Adds without overflow, since a stored counter may be at its limit already
static int32_t Add(int32_t inA, int32_t inB) { return int32_t(std::clamp<int64_t>(int64_t(inA) + inB, INT32_MIN, INT32_MAX)); }

StatisticData operator + (const StatisticData &inA, const StatisticData &inB)
{
	StatisticData sum;
	auto add = [&](auto inPart, auto... inCounters) { ((sum.*inPart.*inCounters = Add(inA.*inPart.*inCounters, inB.*inPart.*inCounters)), ...); };
	using Shooting = StatisticData::Shooting;
	using Other = StatisticData::Other;
	add(&StatisticData::m_Shooting, &Shooting::ShotsFired, &Shooting::ShotsHit, &Shooting::ZombiesKilled, &Shooting::HeadShots,
		&Shooting::ZombiesKilledWithParalyzer);
	add(&StatisticData::m_Other, &Other::MoneyCollected, &Other::MoneyCollectedTotal, &Other::MoneyLooted, &Other::GoldLooted, &Other::TabletsCollected,
		&Other::TabletsTotal, &Other::OrbDestroyed, &Other::OrbTotal, &Other::HealChamberUsed);
	sum.m_Player.DamageReceived = inA.m_Player.DamageReceived + inB.m_Player.DamageReceived;
	return sum;
}
