#include "tools/pilot/Tally.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/inventory/Inventory.h"

void Tally::Update()
{
	m_Seconds = Clock::SinceStart();
	if (!PlayerStatus::m_Player || !PlayerStatus::m_Inventory) return;
	const float health = PlayerStatus::m_Player->GetHP();
	if (std::exchange(m_Mission, PlayerStatus::m_MissionStatistic) != PlayerStatus::m_MissionStatistic)
	{
		m_Counted = { };
		m_Health = health;
	}

	const StatisticData::Shooting &shooting = m_Mission->m_Shooting;
	m_Kills += shooting.ZombiesKilled - m_Counted.ZombiesKilled;
	m_ShotsFired += shooting.ShotsFired - m_Counted.ShotsFired;
	m_ShotsHit += shooting.ShotsHit - m_Counted.ShotsHit;
	m_Counted = shooting;

	static constexpr float cLeastHit = 0.5f;								// Smaller losses of health come from a drain, not from a hit
	m_HitsTaken += health <= m_Health - cLeastHit;
	m_Deaths += health <= 0 && m_Health > 0;
	m_Health = health;

	m_RoundsLeft = 0;
	for (const WeaponDefs::WeaponHolder &weapon : PlayerStatus::m_Inventory->m_Weapons)
		if (weapon.m_Enabled && weapon.m_WeaponSize != WeaponDefs::WeaponSize::Special) m_RoundsLeft += weapon.m_AmmoInClip + weapon.m_AmmoCount;
}

std::string Tally::GetText() const
{
	return Text("Pilot: time ", int(m_Seconds), " s, kills ", m_Kills, ", hits taken ", m_HitsTaken, ", deaths ", m_Deaths, ", rounds left ", m_RoundsLeft,
		", shots ", m_ShotsFired, ", on target ", m_ShotsHit);
}
