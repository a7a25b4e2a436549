#pragma once
#include "game/core/saves/SlotManager.h"
#include "game/progression/achievements/AchievementDefs.h"
#include "game/progression/achievements/ScoreDefs.h"

/// What the selected slot has reported to the games service
class GameData
{
public:
	STATIC_FIELD(bool, m_Initialized);
	STATIC_FIELD(SlotManager::SlotID, m_LoadedSlot);
	STATIC_FIELD(std::vector<Achievement>, m_AchievementList);
	STATIC_FIELD(std::vector<Score>, m_ScoreList);

	static void			Initialize();												///< Loads the lists unless they are the selected slot's
	static void			ReloadData();
	static void			ResetData();												///< Achievements stay
	static void			AddOrUpdateAchievement(AchievementDefs::ID inID, bool inIsFinished, bool inIsSentToGC);	///< Neither flag is ever cleared
	static void			AddOrUpdateScore(ScoreDefs::ID inBoard, int64_t inValue, bool inIsSentToGC);				///< The best value stays
	static int64_t		GetScoreWithID(ScoreDefs::ID inBoard);						///< -1 when there is none
	static bool			IsAchievementFinished(AchievementDefs::ID inID);

	static void			LoadAchievements();
	static void			LoadScores();
	static void			SaveAchievements();
	static void			SaveScores();
};
