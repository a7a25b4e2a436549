#include "engine/picture/Texture.h"
#include "game/services/GoogleCloudSave.h"
#include "game/services/GoogleGamesBinding.h"
#include "tests/support/FakePlatform.h"
#include "tests/support/WorldTest.h"

using Bridge = GoogleGamesBinding;
using GoogleGamesBindingTest = WorldTest;

TEST_F(GoogleGamesBindingTest, OperationsCheckTheirArgumentsAndCallTheHelper)
{
	using enum Bridge::TimeSpan;
	using enum Bridge::LeaderboardCollection;
	using Kind = Bridge::NotificationType;
	struct Case { void (*m_Do)(); const char *m_Calls, *m_Error = nullptr; };
	const Case cCases[] =
	{
		{ [] { Bridge::DoSubmitScoreImmediate("b", 5000000000); },							"DoSubmitScoreImmediate('b', 5000000000L);" },
		{ [] { Bridge::DoLoadTopScores("", TIME_SPAN_WEEKLY, COLLECTION_PUBLIC, 0, true); },	"DoLoadTopScores('', 1, 0, 1, true);" },
		{ [] { Bridge::DoLoadPlayerCenteredScores("b", TIME_SPAN_ALL_TIME, COLLECTION_SOCIAL, 100, false); },
			"DoLoadPlayerCenteredScores('b', 2, 1, 25, false);" },
		{ [] { Bridge::DoLoadMoreScores(3, -5, Bridge::PageDirection::NONE); },				"DoLoadMoreScores(3, 1, -1);" },
		{ [] { Bridge::DoIncrementAchievement("a", 0); },									"DoIncrementAchievement('a', 0);" },
		{ [] { Bridge::DoClearNotifications(Kind::NOTIFICATION_TYPES_ALL); },				"DoClearNotifications(-1);" },
		{ [] { Bridge::DoClearNotifications(Kind::NOTIFICATION_TYPE_INVITATION); },			"DoClearNotifications(1);" },
		{ [] { Bridge::SetDefaultGravityForPopups(); },										"SetGravityForPopups(49);" },
		{ [] { Bridge::DoSaveToCloud(3, "x"); },											"DoSaveToCloud(3);" },
		{ [] { Bridge::DoResolveStateConflict(1, "v", "x"); },								"DoResolveStateConflict(1, 'v');" },
		{ [] { Bridge::DoSubmitScore("", 1); },						"", "Cannot submit score with a null or empty leaderboard ID!" },
		{ [] { Bridge::DoUnlockAchievement(""); },					"", "Cannot unlock achievement with a null or empty leaderboard ID!" },
		{ [] { Bridge::DoRevealAchievementImmediate(""); },			"", "Cannot reveal achievement with a null or empty leaderboard ID!" },
		{ [] { Bridge::DoIncrementAchievementImmediate("a", 0); },	"", "Cannot increment an achievement by 0 or negative steps!" },
		{ [] { Bridge::DoLoadFromCloud(-1); },						"", "Save slot index of [-1] is invalid!" },
		{ [] { Bridge::DoSaveToCloudImmediate(4, "x"); },			"", "Save slot index of [4] is invalid!" },
		{ [] { Bridge::GetPlayerHasImageLoaded("../a", true); },	"", "No id of a player: ../a" },
	};
	for (const bool hasPlatform : { true, false })
	{
		World::Restart();
		Bridge::SetCloudSaveFileDirectory(m_Folder);
		const auto device = std::make_shared<FakePlatform>();
		Platform::Install(hasPlatform? device : nullptr);
		for (const Case &c : cCases)
		{
			c.m_Do();
			EXPECT_EQ(device->TakeCalls(), hasPlatform? c.m_Calls : "");
			EXPECT_EQ(TakeErrors(), c.m_Error != nullptr? std::vector<std::string>{ c.m_Error } : std::vector<std::string>());
		}
	}
	EXPECT_FALSE(Bridge::GetIsSignedIn());
	EXPECT_EQ(Bridge::GetCurrentPlayerId(), std::nullopt);
	EXPECT_EQ(Bridge::GetCurrentPlayerRetrievedTimestamp(), -1);
}

TEST_F(GoogleGamesBindingTest, NothingIsUploadedUntilTheHelperNamesAFolder)
{
	FakePlatform &device = FakePlatform::Install();
	EXPECT_FALSE(Bridge::DoSaveToCloud(1, "x"));
	EXPECT_EQ(TakeErrors().size(), 1u);
	EXPECT_EQ(device.TakeCalls().find("DoSaveToCloud"), std::string::npos);

	device.m_Answers["GetCloudSaveFileDirectory"] = m_Folder;
	EXPECT_TRUE(Bridge::DoSaveToCloud(1, "x"));
	EXPECT_EQ(GoogleCloudSave::LoadCloudSaveSlotFromDisk(1), "x");
	EXPECT_EQ(device.TakeCalls(), "GetCloudSaveFileDirectory();DoSaveToCloud(1);");
}

TEST_F(GoogleGamesBindingTest, AMissingHelperLogsOneWarningUnlessDebuggingIsOn)
{
	FakePlatform::Install().m_Answers["mHelper"] = { };
	Bridge::DoSignIn();
	Bridge::DoSignOut();
	EXPECT_EQ(m_Log->m_Lines.size(), 1u);
	Bridge::SetDebug(true);
	EXPECT_EQ(m_Log->m_Lines.back().m_Text, "GoogleGamesBinding :: SetDebug - Failed because Android Game Plugin is null!");
}

TEST_F(GoogleGamesBindingTest, APlayersPictureMayBeMissingOrDamaged)
{
	Bridge::SetCloudSaveFileDirectory(m_Folder);
	Texture picture;
	picture.SetSize(5, 3);
	ASSERT_TRUE(picture.Save(m_Folder + "/GPG_HIRES_p1.png"));
	Write("GPG_ICON_p1.png", "no picture");
	EXPECT_EQ(Bridge::GetPlayerImage("p1", true)->GetWidth(), 5);
	EXPECT_FALSE(Bridge::GetPlayerImage("p2", true));
	EXPECT_FALSE(Bridge::GetPlayerImage("p1", false));
	EXPECT_EQ(TakeErrors().size(), 1u);
}
