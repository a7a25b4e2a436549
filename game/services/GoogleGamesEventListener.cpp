#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/services/GoogleGamesManager.h"

/// Writes every event of GoogleGamesManager to the log
class GoogleGamesEventListener : public Component
{
	void				OnCreated() override;
};

COMPONENT(GoogleGamesEventListener);

using Manager = GoogleGamesManager;

static const char *ToWord(bool inFlag) { return inFlag? "True" : "False"; }

static std::string Describe(const GooglePlayer &inPlayer)		{ return Text("Player [", inPlayer.m_PlayerId, " = ", inPlayer.m_DisplayName, "]"); }
static std::string Describe(const GoogleGame &inGame)
{
	return Text(inGame.m_DisplayName, " - ", inGame.m_DeveloperName, " - ", inGame.m_ApplicationId);
}
static std::string Describe(const GoogleLeaderboard &inBoard)	{ return Text(inBoard.m_DisplayName, " - ", inBoard.m_LeaderboardId); }

static std::string Describe(const GoogleLeaderboardScore &inScore)
{
	return Text(inScore.GetScoreHolderDisplayName(), " - ", inScore.m_DisplayRank, " - ", inScore.m_DisplayScore, " - ", inScore.m_TimestampMillis);
}

static const char *GetStateName(const GoogleAchievement &inAchievement)
{
	if (inAchievement.IsUnlocked()) return "Unlocked";
	if (inAchievement.IsRevealed()) return "Revealed";
	return inAchievement.IsHidden()? "Hidden" : "";
}

static std::string Describe(const GoogleAchievement &inAchievement)
{
	return Text(inAchievement.m_AchievementId, " - ", inAchievement.m_Name, " - ", inAchievement.m_Description, " - ",
		inAchievement.IsIncrementalAchievement()? "Incremental" : "Standard", " - ", GetStateName(inAchievement));
}

static std::string Describe(const char *inSpan, const GoogleSubmitScoreResult::Result *inResult)
{
	if (inResult == nullptr) return Text("\n", inSpan, " Result is null.");
	return Text("\n", inSpan, " Result = [", inResult->m_FormattedScore, " NewBest ", ToWord(inResult->m_NewBest), "].");
}

template <class T> static size_t Count(Manager::List<T> inList) { return inList? inList->size() : 0; }

template <class T> static std::string ToLines(Manager::List<T> inList)
{
	std::string lines;
	for (size_t i = 0; i < Count(inList); ++i) lines += "\n" + Describe((*inList)[i]);
	return lines;
}

static void LogCloudLoadFailed(int inStatus, int inSlot) { Log::Info("OnCloudLoadFailed with status code [", inStatus, "] for save slot [", inSlot, "]."); }

static void LogCloudLoaded(int inStatus, int inSlot)
{
	Log::Info("OnCloudLoadSucceeded with status code [", inStatus, "] for save slot [", inSlot, "].\n",
		"You can now access these bytes by using          GoogleCloudSave.GetCloudSaveSlot(", inSlot, ");");
}

static void LogImageFailed(Manager::Id inPlayer, const std::string &inError)
{
	Log::Info("OnPlayerImageLoadFailed for player [", inPlayer, "] with error [", inError, "].");
}

static void LogImageLoaded(Manager::Id inPlayer, bool inIsHiRes)
{
	Log::Info("OnPlayerImageLoadSucceeded for player [", inPlayer, "] for [", inIsHiRes? "Hi-Res" : "Icon", " image].\n",
		"You can now access this image by using GoogleGamesBinding.GetPlayerImage(", inPlayer, ", ", ToWord(inIsHiRes), ");");
}

static void LogPlayers(int inStatus, Manager::List<GooglePlayer> inPlayers)
{
	Log::Info("OnPlayersLoaded with status [", inStatus, "] found [", Count(inPlayers), "] players.", ToLines(inPlayers));
}

static void LogGames(int inStatus, Manager::List<GoogleGame> inGames)
{
	Log::Info("OnGamesLoaded with status [", inStatus, "], [", Count(inGames), "] games.");
	Log::Info("Games:", ToLines(inGames));
}

static void LogLeaderboards(int inStatus, Manager::List<GoogleLeaderboard> inBoards)
{
	Log::Info("OnLeaderboardMetadataLoaded with status [", inStatus, "], [", Count(inBoards), "] leaderboards");
	Log::Info("Leaderboards:", ToLines(inBoards));
}

static void LogScores(int inStatus, Manager::List<GoogleLeaderboard> inBoards, Manager::List<GoogleLeaderboardScore> inScores, int inIndex)
{
	Log::Info("OnLeaderboardScoresLoaded with status [", inStatus, "], [", Count(inBoards), "] leaderboards, and [", Count(inScores),
		"] scores. With load more scores index [", inIndex, "].");
	Log::Info("Leaderboards:", ToLines(inBoards));
	Log::Info("Scores:", ToLines(inScores));
}

static void LogScoreSubmitted(int inStatus, const std::optional<GoogleSubmitScoreResult> &inResult)
{
	using enum GoogleGamesBinding::TimeSpan;
	Log::Info("OnScoreSubmitted with status [", inStatus, "].");
	if (!inResult) return;
	Log::Info("Score result = [LeaderboardId ", inResult->m_LeaderboardId, " - PlayerId ", inResult->m_PlayerId, "]",
		Describe("All Time", inResult->GetScoreResult(TIME_SPAN_ALL_TIME)),
		Describe("Weekly", inResult->GetScoreResult(TIME_SPAN_WEEKLY)),
		Describe("Daily", inResult->GetScoreResult(TIME_SPAN_DAILY)));
}

static void LogAchievementUpdated(int inStatus, Manager::Id inId)
{
	Log::Info("OnAchievementUpdated with status [", inStatus, "], AchievementId [", inId, "]");
}

static void LogAchievements(int inStatus, Manager::List<GoogleAchievement> inAchievements)
{
	Log::Info("OnAchievementsLoaded with status [", inStatus, "], [", Count(inAchievements), "] achievements");
	Log::Info("Achievements:", ToLines(inAchievements));
}

void GoogleGamesEventListener::OnCreated()
{
	GetObject().SetSurvivesLoads();
	Manager::OnSignInSucceeded.Add(this, [] { Log::Info("OnSignInSucceeded"); });
	Manager::OnSignInFailed.Add(this, [] { Log::Info("OnSignInFailed"); });
	Manager::OnSignedOut.Add(this, [] { Log::Info("OnSignedOut"); });
	Manager::OnCloudLoadFailed.Add(this, &LogCloudLoadFailed);
	Manager::OnCloudLoadSucceeded.Add(this, &LogCloudLoaded);
	Manager::OnPlayerImageLoadFailed.Add(this, &LogImageFailed);
	Manager::OnPlayerImageLoadSucceeded.Add(this, &LogImageLoaded);
	Manager::OnPlayersLoaded.Add(this, &LogPlayers);
	Manager::OnGamesLoaded.Add(this, &LogGames);
	Manager::OnLeaderboardMetadataLoaded.Add(this, &LogLeaderboards);
	Manager::OnLeaderboardScoresLoaded.Add(this, &LogScores);
	Manager::OnScoreSubmitted.Add(this, &LogScoreSubmitted);
	Manager::OnAchievementUpdated.Add(this, &LogAchievementUpdated);
	Manager::OnAchievementsLoaded.Add(this, &LogAchievements);
}
