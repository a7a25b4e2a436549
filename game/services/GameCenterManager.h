#pragma once
#include "game/services/GameData.h"

/// Records achievements and scores for the games service. No service is connected: nobody is ever signed in, and all reports stay unsent
class GameCenterManager
{
public:
	STATIC_FIELD(bool, m_IsPlayerAuthenticated);

	static void			Initialize()										{ }
	static void			ReportAchievement(AchievementDefs::ID inID)			{ GameData::AddOrUpdateAchievement(inID, true, false); }
	static void			ReportScore(int64_t inScore, ScoreDefs::ID inBoard)	{ GameData::AddOrUpdateScore(inBoard, inScore, false); }
	static void			ShowAchievements()									{ }
	static void			ShowLeaderboards()									{ }
};
