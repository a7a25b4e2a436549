#include "game/services/GoogleGamesManager.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/services/GoogleCloudPlayerPrefsHelper.h"
#include "game/services/GoogleCloudSave.h"
#include <nlohmann/json.hpp>

COMPONENT(GoogleGamesManager, .m_Operations = {
	OPERATION(GoogleGamesManager, SignInFailed), OPERATION(GoogleGamesManager, SignInSucceeded),
	OPERATION(GoogleGamesManager, SignedOut), OPERATION(GoogleGamesManager, GamesLoaded),
	OPERATION(GoogleGamesManager, PlayersLoaded), OPERATION(GoogleGamesManager, PlayerImageLoadSucceeded),
	OPERATION(GoogleGamesManager, PlayerImageLoadFailed), OPERATION(GoogleGamesManager, LeaderboardScoresLoaded),
	OPERATION(GoogleGamesManager, ScoreSubmitted), OPERATION(GoogleGamesManager, LeaderboardMetadataLoaded),
	OPERATION(GoogleGamesManager, AchievementUpdated), OPERATION(GoogleGamesManager, AchievementsLoaded),
	OPERATION(GoogleGamesManager, CloudLoadFailed), OPERATION(GoogleGamesManager, CloudLoadSucceeded),
	OPERATION(GoogleGamesManager, CloudStateConflict) });

namespace
{
	/// An answer of the games service. If its text isn't a JSON object, all values are defaults
	struct Message
	{
		explicit		Message(const std::string &inText)					: m_Dict(JSONObject::Parse(inText)) { }
		int				GetStatus() const									{ return JSONObject::GetIntValueFromDict(m_Dict, "statusCode", cMissing); }
		int				GetIndex(const char *inKey) const					{ return JSONObject::GetIntValueFromDict(m_Dict, inKey, -1); }
		std::string		GetText(const char *inKey) const					{ return JSONObject::GetValueFromDict(m_Dict, inKey, ""); }
		template <class T> auto GetList(const char *inKey) const			{ return JSONObject::GetRecords<T>(m_Dict, inKey); }

		static constexpr int cMissing = GoogleGamesBinding::STATUS_MISSING;
		nlohmann::json	m_Dict;
	};
}

static void DefaultResolveStateConflict(int a_SaveSlotIndex, const std::string &a_ResolvedVersion)
{
	Log::Info("Doing default resolve state conflict for slot [", a_SaveSlotIndex, "] with version [", a_ResolvedVersion, "].");
	const std::string local = GoogleCloudSave::LoadCloudSaveConflictBytesFromDisk(a_SaveSlotIndex, a_ResolvedVersion, true);
	GoogleGamesBinding::DoResolveStateConflict(a_SaveSlotIndex, a_ResolvedVersion, local);
}

static GoogleGamesManager::ConflictListener OnCloudStateConflict = &DefaultResolveStateConflict;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { OnCloudStateConflict = &DefaultResolveStateConflict; });

void GoogleGamesManager::SetCloudStateConflictListener(ConflictListener a_Listener) { OnCloudStateConflict = std::move(a_Listener); }

void GoogleGamesManager::OnCreated() { World::Destroy(GetObject()); }

void GoogleGamesManager::GamesLoaded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnGamesLoaded.Raise(message.GetStatus(), message.GetList<GoogleGame>("games"));
}

void GoogleGamesManager::PlayersLoaded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnPlayersLoaded.Raise(message.GetStatus(), message.GetList<GooglePlayer>("players"));
}

void GoogleGamesManager::PlayerImageLoadSucceeded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnPlayerImageLoadSucceeded.Raise(message.GetText("playerId"), JSONObject::GetBoolValueFromDict(message.m_Dict, "isHiRes", false));
}

void GoogleGamesManager::PlayerImageLoadFailed(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnPlayerImageLoadFailed.Raise(message.GetText("playerId"), message.GetText("errorMessage"));
}

void GoogleGamesManager::LeaderboardScoresLoaded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnLeaderboardScoresLoaded.Raise(message.GetStatus(), message.GetList<GoogleLeaderboard>("leaderboards"),
		message.GetList<GoogleLeaderboardScore>("scores"), message.GetIndex("scoreBufferIndex"));
}

void GoogleGamesManager::ScoreSubmitted(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnScoreSubmitted.Raise(message.GetStatus(), JSONObject::GetRecord<GoogleSubmitScoreResult>(message.m_Dict, "result"));
}

void GoogleGamesManager::LeaderboardMetadataLoaded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnLeaderboardMetadataLoaded.Raise(message.GetStatus(), message.GetList<GoogleLeaderboard>("leaderboards"));
}

void GoogleGamesManager::AchievementUpdated(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnAchievementUpdated.Raise(message.GetStatus(), message.GetText("achievementId"));
}

void GoogleGamesManager::AchievementsLoaded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnAchievementsLoaded.Raise(message.GetStatus(), message.GetList<GoogleAchievement>("achievements"));
}

void GoogleGamesManager::CloudLoadFailed(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	OnCloudLoadFailed.Raise(message.GetStatus(), message.GetIndex("saveSlotIndex"));
}

void GoogleGamesManager::CloudLoadSucceeded(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	const int slot = message.GetIndex("saveSlotIndex");
	GoogleCloudPlayerPrefsHelper::LoadFromDisk(slot);
	OnCloudLoadSucceeded.Raise(message.GetStatus(), slot);
}

void GoogleGamesManager::CloudStateConflict(const std::string &a_JSONMessage)
{
	const Message message(a_JSONMessage);
	if (const ConflictListener listener = OnCloudStateConflict) listener(message.GetIndex("saveSlotIndex"), message.GetText("resolvedVersion"));
}
