#pragma once
#include "game/core/saves/StatisticData.h"

/// The player's statistics since the selected slot's game was begun. Each addition reads, changes and saves the stored record
class GlobalGameStatistic
{
public:
	STATIC_FIELD(StatisticData, m_GlobalData);

	static const StatisticData &GlobalStatistic()									{ return m_GlobalData; }
	static void			LoadData();
	static void			ReadGlobalData()											{ LoadData(); }
	static void			SaveData();
	static void			AddMissionDataToGlobalGameData();
	static void			AddMoney(int32_t inAmount);
	static void			ResetData();
};
