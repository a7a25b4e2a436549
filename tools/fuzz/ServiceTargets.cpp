#include "engine/core/World.h"
#include "engine/net/Download.h"
#include "engine/widgets/UILabel.h"
#include "game/core/saves/CloudWatcher.h"
#include "game/services/GoogleGamesBinding.h"
#include "game/services/GoogleGamesManager.h"
#include "tests/support/FakePlatform.h"
#include "tests/support/LocalServer.h"
#include "tools/fuzz/FuzzTarget.h"

// ---- Answers of the platform: an input is "OPERATION\nTEXT"

static std::vector<std::string> GetCallbackSeeds()
{
	static constexpr const char *cOperations[] =
	{
		"SignInFailed", "SignInSucceeded", "SignedOut", "GamesLoaded", "PlayersLoaded", "PlayerImageLoadSucceeded", "PlayerImageLoadFailed",
		"LeaderboardScoresLoaded", "ScoreSubmitted", "LeaderboardMetadataLoaded", "AchievementUpdated", "AchievementsLoaded", "CloudLoadFailed",
		"CloudLoadSucceeded", "CloudStateConflict"
	};
	static constexpr const char *cAllFields = R"({"statusCode":0,"saveSlotIndex":1,"resolvedVersion":"v1","playerId":"p","isHiRes":true,"errorMessage":"e",
		"achievementId":"a","scoreBufferIndex":4,"players":[{"playerId":"p","displayName":"P"}],"games":[{"displayName":"A","applicationId":"b"}],
		"leaderboards":[{"displayName":"B","leaderboardId":"b"}],"achievements":[{"achievementId":"a","name":"N","type":1,"state":0}],
		"scores":[{"scoreHolder":{"displayName":"P"},"displayRank":"1st","displayScore":"9","timestampMillis":1400000000123}],
		"result":{"leaderboardId":"b","scoreResultsCollection":[{"timeSpan":2,"result":{"formattedScore":"9","newBest":true}}]}})";
	std::vector<std::string> seeds;
	for (const char *operation : cOperations) seeds.push_back(Text(operation, "\n", cAllFields));
	return seeds;
}

static void RunCallback(std::string_view inBytes)
{
	FakePlatform::Install();
	GoogleGamesBinding::SetCloudSaveFileDirectory(Fuzz::GetFolder());
	Fuzz::Write("GPG_CloudSave_1", R"({"a":"b"})");
	Fuzz::Write("Scenes/Fuzzed.xml", "<scene><object><GoogleGamesEventListener/></object></scene>");
	CloudWatcher::CreateInstance();
	Fuzz::RunScene("Fuzzed", 1);
	World::Create(GoogleGamesManager::cObjectName).Add<GoogleGamesManager>();	// The manager is added last, since it destroys itself at the end of the frame
	const std::string_view operation = TakePart(inBytes, '\n');
	Platform::Answer(GoogleGamesManager::cObjectName, operation, std::string(inBytes));
	World::Frame(0.05);
}

// ---- A web server's whole answer

static std::vector<std::string> GetHttpSeeds()
{
	return
	{
		LocalServer::MakeAnswer("New [FF0000]deck[-]\nopen \xc3\xa4 \xf0\x9f\x98\x80"),
		"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n4\r\nNews\r\n0\r\n\r\n",
		"HTTP/1.1 100 Continue\r\n\r\nHTTP/1.0 200 OK\r\nConnection: close\r\n\r\nNo length",
		"HTTP/1.1 404 Not Found\r\nContent-Length: 0\r\n\r\n",
	};
}

static std::string Fetch(std::string_view inAnswer, Download::Request inRequest)
{
	const LocalServer server{ std::string(inAnswer) };
	inRequest.m_Address = server.m_Host + "/file";
	inRequest.m_IsDirect = true;											// Refuses redirects, which could lead to another machine
	const Download download(std::move(inRequest));
	while (download.GetState() == Download::EState::Running) usleep(100);
	return download.GetText();
}

/// Gives inBytes as a web server's answer to both downloads of the game: the expansion file and the news
static void RunHttp(std::string_view inBytes)
{
	const std::string file = Fuzz::GetFolder() + "/expansion";
	Fetch(inBytes, { .m_File = file, .m_NeedsLength = true });
	if (std::filesystem::exists(file + ".tmp")) throw std::logic_error("a part of the file was left behind");

	Fuzz::Write("Scenes/Fuzzed.xml", "<scene><object><UIPanel/><use template='Menus/Front/News'/></object></scene>");
	Fuzz::RunScene("Fuzzed", 1);
	World::Find("Text")->Need<UILabel>().m_Text = Fetch(inBytes, { .m_MaxBytes = 4096 });
	World::Frame(0.05);
}

static const bool sIsAdded = Fuzz::AddTargets(
{
	{ "callbacks",	&GetCallbackSeeds,	&RunCallback },
	{ "http",		&GetHttpSeeds,		&RunHttp },
});
