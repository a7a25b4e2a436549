#include "game/services/GooglePlaySocialPlatform.h"
#include "engine/core/Text.h"
#include "game/services/GoogleGamesManager.h"
#include "game/services/GoogleResources.h"
#include <utility>

using Bridge = GoogleGamesBinding;

GooglePlaySocialPlatform::GooglePlaySocialPlatform()
{
	Subscribe(GoogleGamesManager::OnSignInSucceeded, [this] { HandleSigning(true); });
	Subscribe(GoogleGamesManager::OnSignInFailed, [this] { HandleSigning(false); });
	Subscribe(GoogleGamesManager::OnScoreSubmitted, [this](int inStatus, const auto &) { OnScoreSubmitted(inStatus); });
	Subscribe(GoogleGamesManager::OnAchievementUpdated, [this](int inStatus, const std::string &inId) { OnAchievementUpdated(inStatus, inId); });
}

GooglePlaySocialPlatform::~GooglePlaySocialPlatform()
{
	for (const auto &[event, listener] : m_Subscriptions) event->Remove(listener);
}

void GooglePlaySocialPlatform::Authenticate(ILocalUser *inUser, Completion inDone)
{
	if (dynamic_cast<GooglePlayLocalUser *>(inUser) == nullptr) throw std::invalid_argument("Invalid User Type!");
	if (inUser != &m_LocalUser) throw std::invalid_argument(Text("User doesn't match! ", inUser->GetUserName(), " | ", m_LocalUser.GetUserName()));
	m_AuthenticatedCallback = std::move(inDone);
	if (Bridge::GetIsSignedIn()) HandleSigning(true);
	else Bridge::DoSignIn();
}

void GooglePlaySocialPlatform::HandleSigning(bool inSuccess)
{
	m_LocalUser.SetIsAuthenticated(inSuccess);
	m_LocalUser.SetUserID(inSuccess? Bridge::GetCurrentPlayerId().value_or("") : "");
	m_LocalUser.SetUserName(inSuccess? Bridge::GetCurrentPlayerDisplayName().value_or("") : "");
	if (const Completion done = std::exchange(m_AuthenticatedCallback, nullptr)) done(inSuccess);
}

void GooglePlaySocialPlatform::ReportProgress(const std::string &inAchievement, double, Completion inDone)
{
	const std::string id = GoogleResources::GetResource(inAchievement);
	if (inDone && id.empty()) return inDone(false);
	m_AchievementSubmittedCallbacks[id] = std::move(inDone);
	Bridge::DoUnlockAchievementImmediate(id);
}

void GooglePlaySocialPlatform::OnAchievementUpdated(int a_StatusCode, const std::string &a_AchievementId)
{
	const auto waiting = m_AchievementSubmittedCallbacks.extract(a_AchievementId);
	if (waiting && waiting.mapped()) waiting.mapped()(a_StatusCode == Bridge::STATUS_OK || a_StatusCode == Bridge::STATUS_ACHIEVEMENT_UNLOCKED);
}

void GooglePlaySocialPlatform::ReportScore(int64_t inScore, const std::string &inLeaderboard, Completion inDone)
{
	const std::string id = GoogleResources::GetResource(inLeaderboard);
	// Nothing is sent for this score. If inDone were stored, the answer for another score would call it
	if (inDone && id.empty()) return inDone(false);
	m_ScoreSubmittedCallback = std::move(inDone);
	Bridge::DoSubmitScoreImmediate(id, inScore);
}

void GooglePlaySocialPlatform::OnScoreSubmitted(int a_StatusCode)
{
	if (const Completion done = m_ScoreSubmittedCallback) done(a_StatusCode == Bridge::STATUS_OK);
}

void GooglePlaySocialPlatform::ShowAchievements() { Bridge::DoShowAllAchievements(); }
void GooglePlaySocialPlatform::ShowLeaderboards() { Bridge::DoShowAllLeaderboards(); }
