#pragma once
#include "game/services/GameData.h"

/// Stores achievements and scores, and sends them to the social platform until it confirms them
class GameCenterManager
{
public:
	STATIC_FIELD(bool, m_IsPlayerAuthenticated);

	/// The first call signs the player in. Once that is done, each call sends unsent records and restores lost ones
	static void			Initialize();
	static void			Authenticate();
	static void			ReportAchievement(AchievementDefs::ID inID);
	static void			ReportScore(int64_t inScore, ScoreDefs::ID inBoard);
	static void			ShowAchievements();
	static void			ShowLeaderboards();

private:
	static void			SendUnsentData();
	static void			Match(const SocialRecords &inService);

	STATIC_FIELD(bool, m_Initialized);
};
