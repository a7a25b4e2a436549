#pragma once
#include "game/core/saves/Serialization.h"

/// What the player did in one mission, or in all missions of a save slot
struct StatisticData
{
	struct Shooting
	{
		XML_FIELD("@ShotsFired", int32_t, ShotsFired);
		XML_FIELD("@ShotsHit", int32_t, ShotsHit);
		XML_FIELD("@ZombiesKilled", int32_t, ZombiesKilled);
		XML_FIELD("@HeadShots", int32_t, HeadShots);
		XML_FIELD("@ZombiesKilledWithParalyzer", int32_t, ZombiesKilledWithParalyzer);
	};
	struct Other
	{
		XML_FIELD("@MoneyCollected", int32_t, MoneyCollected);
		/// The fields that end in Total count what the level contains. They aren't saved
		int32_t			MoneyCollectedTotal = 0;
		XML_FIELD("@MoneyLooted", int32_t, MoneyLooted);
		XML_FIELD("@GoldLooted", int32_t, GoldLooted);
		XML_FIELD("@TabletsCollected", int32_t, TabletsCollected);
		int32_t			TabletsTotal = 0;
		XML_FIELD("@OrbDestroyed", int32_t, OrbDestroyed);
		int32_t			OrbTotal = 0;
		FIELD(int32_t, HealChamberUsed);
	};
	struct Player
	{
		XML_FIELD("@DamageReceived", float, DamageReceived);
	};

	FIELD(Shooting, m_Shooting);
	FIELD(Other, m_Other);
	FIELD(Player, m_Player);
};

StatisticData			operator + (const StatisticData &inA, const StatisticData &inB);
