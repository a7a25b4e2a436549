#include "game/services/GameData.h"
#include "game/core/saves/PlayerPrefsDefs.h"
#include "game/core/saves/SlotManager.h"

void GameData::LoadAchievements()	{ m_AchievementList = SlotManager::LoadLocal<std::vector<Achievement>>(PlayerPrefsDefs::KEY_GAME_ACHIEVEMENTS).value_or(std::vector<Achievement>()); }
void GameData::LoadScores()			{ m_ScoreList = SlotManager::LoadLocal<std::vector<Score>>(PlayerPrefsDefs::KEY_GAME_SCORES).value_or(std::vector<Score>()); }
void GameData::SaveAchievements()	{ SlotManager::SaveLocal(PlayerPrefsDefs::KEY_GAME_ACHIEVEMENTS, m_AchievementList); }
void GameData::SaveScores()			{ SlotManager::SaveLocal(PlayerPrefsDefs::KEY_GAME_SCORES, m_ScoreList); }

void GameData::ReloadData()
{
	m_Initialized = true;
	LoadAchievements();
	LoadScores();
}

void GameData::ResetData()
{
	SlotManager::DeleteKeyLocal(PlayerPrefsDefs::KEY_GAME_SCORES);
	LoadAchievements();
	LoadScores();
}
