#include "game/services/local/LocalSocialPlatform.h"
#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/store/WholeFile.h"
#include "game/core/saves/Serialization.h"
#include "game/services/local/LocalListScreen.h"
#include <filesystem>

std::string LocalSocialPlatform::GetFolder()
{
	const std::string folder = App::GetDataFolder() + "Cloud";
	std::error_code ignored;												// If this fails, writing the file reports it
	std::filesystem::create_directories(folder, ignored);
	return folder;
}

static std::string GetFile() { return LocalSocialPlatform::GetFolder() + "/Records.xml"; }

/// Throws when the file can't be read. A damaged one is renamed and kept
static LocalRecords Read()
{
	const std::string file = GetFile(), text = WholeFile::Read(file);
	if (text.empty()) return { };
	try { return Serialization::Deserialize<LocalRecords>(text, EUnknown::Skip); }
	catch (const std::exception &e)
	{
		WholeFile::SetAside(file);
		Log::Error(file, " is damaged (", e.what(), "); it is kept aside, and a new one is begun");
		return { };
	}
}

static bool WithRecords(const std::function<void (LocalRecords &)> &inWork)
{
	try
	{
		LocalRecords records = Read();
		inWork(records);
		return true;
	}
	catch (const std::exception &)
	{
		Log::CaughtException("the local platform's records");
		return false;
	}
}

static void Write(const LocalRecords &inRecords)
{
	const std::string file = GetFile();
	WholeFile::Write(file, Serialization::Serialize(inRecords, WholeFile::Read(file)));
}

static void Unlock(LocalRecords &ioRecords, AchievementDefs::ID inID)
{
	if (ioRecords.IsEarned(inID)) return;
	ioRecords.m_Achievements.push_back(inID);
	Write(ioRecords);
}

static void KeepBest(LocalRecords &ioRecords, ScoreDefs::ID inBoard, int64_t inScore)
{
	const auto best = std::ranges::find(ioRecords.m_Scores, inBoard, &LocalRecords::Best::m_Board);
	if (best == ioRecords.m_Scores.end()) ioRecords.m_Scores.push_back({ inBoard, inScore });
	else if (inScore > best->m_Score) best->m_Score = inScore;
	else return;
	Write(ioRecords);
}

void LocalSocialPlatform::Authenticate(ILocalUser *, Completion inDone)
{
	m_IsAuthenticated = true;
	Log::Info("Local platform: signed in on this device only");
	if (inDone) inDone(true);
}

void LocalSocialPlatform::ReportProgress(const std::string &inAchievement, double inPercent, Completion inDone)
{
	AchievementDefs::ID id;
	const bool isKept = inPercent >= 100 && FromName(inAchievement, id) && WithRecords([&](LocalRecords &ioRecords) { Unlock(ioRecords, id); });
	if (inDone) inDone(isKept);
}

void LocalSocialPlatform::ReportScore(int64_t inScore, const std::string &inLeaderboard, Completion inDone)
{
	ScoreDefs::ID board;
	const bool isKept = FromName(inLeaderboard, board) && WithRecords([&](LocalRecords &ioRecords) { KeepBest(ioRecords, board, inScore); });
	if (inDone) inDone(isKept);
}

void LocalSocialPlatform::ShowAchievements() { WithRecords([](LocalRecords &inRecords) { LocalListScreen::Open().ListAchievements(inRecords); }); }
void LocalSocialPlatform::ShowLeaderboards() { WithRecords([](LocalRecords &inRecords) { LocalListScreen::Open().ListScores(inRecords); }); }
