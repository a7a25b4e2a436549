#include "game/core/saves/StatisticData.h"

StatisticData operator + (const StatisticData &inA, const StatisticData &inB)
{
	StatisticData sum;
	auto add = [&](auto inPart, auto... inCounters) { ((sum.*inPart.*inCounters = inA.*inPart.*inCounters + inB.*inPart.*inCounters), ...); };
	using Shooting = StatisticData::Shooting;
	using Other = StatisticData::Other;
	add(&StatisticData::m_Shooting, &Shooting::ShotsFired, &Shooting::ShotsHit, &Shooting::ZombiesKilled, &Shooting::HeadShots, &Shooting::ZombiesKilledWithParalyzer);
	add(&StatisticData::m_Other, &Other::MoneyCollected, &Other::MoneyCollectedTotal, &Other::MoneyLooted, &Other::GoldLooted, &Other::TabletsCollected,
		&Other::TabletsTotal, &Other::OrbDestroyed, &Other::OrbTotal, &Other::HealChamberUsed);
	add(&StatisticData::m_Player, &StatisticData::Player::DamageReceived);
	return sum;
}
