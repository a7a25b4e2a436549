#pragma once
#include "engine/core/Event.h"
#include "game/services/GoogleRecords.h"
#include <functional>

/// Receives the game helper's answers and raises events for them. It destroys its object as soon as it is created, so in the running
/// game no answer arrives
class GoogleGamesManager : public Component
{
public:
	template <class T> using List = const std::optional<std::vector<T>> &;	///< Empty when the answer has no such list
	using Id = const std::string &;											///< An ID from the answer. Empty when the answer has none
	using ConflictListener = std::function<void (int a_SaveSlotIndex, const std::string &a_ResolvedVersion)>;

	static constexpr const char *cObjectName = "GoogleGamesManager";		///< The object to which the helper sends its answers

	static inline Event<void ()> OnSignInFailed, OnSignInSucceeded, OnSignedOut;
	static inline Event<void (int a_Status, List<GoogleGame>)> OnGamesLoaded;
	static inline Event<void (int a_Status, List<GooglePlayer>)> OnPlayersLoaded;
	static inline Event<void (Id a_PlayerId, bool a_IsHiRes)> OnPlayerImageLoadSucceeded;
	static inline Event<void (Id a_PlayerId, const std::string &a_Error)> OnPlayerImageLoadFailed;
	static inline Event<void (int a_Status, List<GoogleLeaderboard>, List<GoogleLeaderboardScore>, int a_ScoreBufferIndex)> OnLeaderboardScoresLoaded;
	static inline Event<void (int a_Status, const std::optional<GoogleSubmitScoreResult> &)> OnScoreSubmitted;
	static inline Event<void (int a_Status, List<GoogleLeaderboard>)> OnLeaderboardMetadataLoaded;
	static inline Event<void (int a_Status, Id a_AchievementId)> OnAchievementUpdated;
	static inline Event<void (int a_Status, List<GoogleAchievement>)> OnAchievementsLoaded;
	static inline Event<void (int a_Status, int a_SaveSlotIndex)> OnCloudLoadFailed;
	static inline Event<void (int a_Status, int a_SaveSlotIndex)> OnCloudLoadSucceeded;	///< The slot's file has been read, if that was possible

	/// The listener chooses between two versions of a cloud slot. By default, the device's version wins. With a null listener, conflicts stay unresolved
	static void			SetCloudStateConflictListener(ConflictListener a_Listener);

	// ---- Operations that the helper calls by name
	void				SignInFailed()										{ OnSignInFailed.Raise(); }
	void				SignInSucceeded()									{ OnSignInSucceeded.Raise(); }
	void				SignedOut()											{ OnSignedOut.Raise(); }
	void				GamesLoaded(const std::string &a_JSONMessage);
	void				PlayersLoaded(const std::string &a_JSONMessage);
	void				PlayerImageLoadSucceeded(const std::string &a_JSONMessage);
	void				PlayerImageLoadFailed(const std::string &a_JSONMessage);
	void				LeaderboardScoresLoaded(const std::string &a_JSONMessage);
	void				ScoreSubmitted(const std::string &a_JSONMessage);
	void				LeaderboardMetadataLoaded(const std::string &a_JSONMessage);
	void				AchievementUpdated(const std::string &a_JSONMessage);
	void				AchievementsLoaded(const std::string &a_JSONMessage);
	void				CloudLoadFailed(const std::string &a_JSONMessage);
	void				CloudLoadSucceeded(const std::string &a_JSONMessage);
	void				CloudStateConflict(const std::string &a_JSONMessage);

private:
	void				OnCreated() override;
};
