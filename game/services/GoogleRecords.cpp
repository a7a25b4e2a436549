#include "game/services/GoogleRecords.h"

void GooglePlayer::FromJSON(const Dictionary &a_JSONDict)
{
	m_PlayerId = GetValueFromDict(a_JSONDict, "playerId", "");
	m_DisplayName = GetValueFromDict(a_JSONDict, "displayName", "");
	m_RetrievedTimestamp = GetLongValueFromDict(a_JSONDict, "timestamp", -1);
}

void GoogleAchievement::FromJSON(const Dictionary &a_JSONDict)
{
	m_AchievementId = GetValueFromDict(a_JSONDict, "achievementId", "");
	m_CurrentSteps = GetIntValueFromDict(a_JSONDict, "currentSteps", -1);
	m_Description = GetValueFromDict(a_JSONDict, "description", "");
	m_FormattedCurrentSteps = GetValueFromDict(a_JSONDict, "formattedCurrentSteps", "");
	m_FormattedTotalSteps = GetValueFromDict(a_JSONDict, "formattedTotalSteps", "");
	m_LastUpdatedTimestamp = GetLongValueFromDict(a_JSONDict, "lastUpdatedTimestamp", -1);
	m_Name = GetValueFromDict(a_JSONDict, "name", "");
	m_State = GetIntValueFromDict(a_JSONDict, "state", STATE_HIDDEN);
	m_TotalSteps = GetIntValueFromDict(a_JSONDict, "totalSteps", -1);
	m_Type = GetIntValueFromDict(a_JSONDict, "type", TYPE_STANDARD);
	m_Player = GetRecord<GooglePlayer>(a_JSONDict, "player");
}

void GoogleGame::FromJSON(const Dictionary &a_JSONDict)
{
	m_AchievementTotalCount = GetIntValueFromDict(a_JSONDict, "achievementCount", -1);
	m_ApplicationId = GetValueFromDict(a_JSONDict, "applicationId", "");
	m_Description = GetValueFromDict(a_JSONDict, "description", "");
	m_DeveloperName = GetValueFromDict(a_JSONDict, "developerName", "");
	m_DisplayName = GetValueFromDict(a_JSONDict, "displayName", "");
	m_LeaderboardsCount = GetIntValueFromDict(a_JSONDict, "leaderboardsCount", -1);
	m_PrimaryCategory = GetValueFromDict(a_JSONDict, "primaryCategory", "");
	m_SecondaryCategory = GetValueFromDict(a_JSONDict, "secondaryCategory", "");
	m_IsPlayEnabledGame = GetBoolValueFromDict(a_JSONDict, "isPlayEnabled", false);
}

void GoogleLeaderboard::FromJSON(const Dictionary &a_JSONDict)
{
	m_LeaderboardId = GetValueFromDict(a_JSONDict, "leaderboardId", "");
	m_DisplayName = GetValueFromDict(a_JSONDict, "displayName", "");
	m_ScoreOrder = ScoreOrder(GetIntValueFromDict(a_JSONDict, "scoreOrder", 0));
}

void GoogleLeaderboardScore::FromJSON(const Dictionary &a_JSONDict)
{
	m_Rank = GetLongValueFromDict(a_JSONDict, "rank", -1);
	m_DisplayRank = GetValueFromDict(a_JSONDict, "displayRank", "");
	m_RawScore = GetLongValueFromDict(a_JSONDict, "rawScore", -1);
	m_DisplayScore = GetValueFromDict(a_JSONDict, "displayScore", "");
	m_TimestampMillis = GetLongValueFromDict(a_JSONDict, "timestampMillis", -1);
	m_ScoreHolder = GetRecord<GooglePlayer>(a_JSONDict, "scoreHolder");
}

void GoogleSubmitScoreResult::Result::FromJSON(const Dictionary &a_JSONDict)
{
	m_FormattedScore = GetValueFromDict(a_JSONDict, "formattedScore", "");
	m_NewBest = GetBoolValueFromDict(a_JSONDict, "newBest", false);
	m_RawScore = GetLongValueFromDict(a_JSONDict, "rawScore", -1);
}

void GoogleSubmitScoreResult::FromJSON(const Dictionary &a_JSONDict)
{
	m_LeaderboardId = GetValueFromDict(a_JSONDict, "leaderboardId", "");
	m_PlayerId = GetValueFromDict(a_JSONDict, "playerId", "");
	m_StatusCode = GetIntValueFromDict(a_JSONDict, "statusCode", -1);
	const auto entries = GetObjects(a_JSONDict, "scoreResultsCollection");
	if (!entries) return;
	for (const Dictionary *entry : *entries)
		if (const auto result = GetRecord<Result>(*entry, "result")) m_ScoreResults[GetIntValueFromDict(*entry, "timeSpan", -1)] = *result;
}

const GoogleSubmitScoreResult::Result *GoogleSubmitScoreResult::GetScoreResult(int32_t a_TimeSpan) const
{
	const auto found = m_ScoreResults.find(a_TimeSpan);
	return found != m_ScoreResults.end()? &found->second : nullptr;
}
