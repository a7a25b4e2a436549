#include "game/core/saves/GlobalGameStatistic.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/core/saves/PlayerPrefsDefs.h"
#include "game/core/saves/SlotManager.h"
#include "game/player/PlayerStatus.h"

void GlobalGameStatistic::LoadData()
{
	m_GlobalData = SlotManager::LoadFromCloud<StatisticData>(PlayerPrefsDefs::KEY_GLOBALSTATISTIC).value_or(StatisticData());
}
void GlobalGameStatistic::SaveData() { SlotManager::SaveToCloud(PlayerPrefsDefs::KEY_GLOBALSTATISTIC, m_GlobalData); }

void GlobalGameStatistic::AddMissionDataToGlobalGameData()
{
	if (PlayerStatus::m_MissionStatistic == nullptr) return;
	LoadData();
	m_GlobalData = m_GlobalData + *PlayerStatus::m_MissionStatistic;
	SaveData();
}

void GlobalGameStatistic::AddMoney(int32_t inAmount)
{
	LoadData();
	m_GlobalData = m_GlobalData + StatisticData{ .m_Other = { .MoneyCollected = inAmount, .MoneyCollectedTotal = inAmount } };
	SaveData();
}

void GlobalGameStatistic::ResetData()
{
	SlotManager::DeleteKeyFromCloud(PlayerPrefsDefs::KEY_GLOBALSTATISTIC);
	m_GlobalData = { };
}
