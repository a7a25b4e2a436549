#include "tests/support/WorldTest.h"
#include "engine/core/Layers.h"
#include "engine/picture/Picture.h"
#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace fs = std::filesystem;

void WorldTest::SetUp()
{
	m_Folder = (fs::temp_directory_path() / ("lastdeck-test-" + std::to_string(getpid()))).string();
	fs::create_directories(m_Folder);
	m_Log = std::make_unique<Log::Recorder>();
	World::Restart();
	Resources::SetRoots({ m_Folder, PROJECT_CONTENT, PROJECT_MADE });
	Layers::Load();
}

void WorldTest::TearDown()
{
	EXPECT_EQ(TakeErrors(), std::vector<std::string>());
	World::Restart();
	Picture::SetSize(1280, 720);
	m_Log.reset();
	fs::remove_all(m_Folder);
}

void WorldTest::Write(const std::string &inFile, const std::string &inText)
{
	const fs::path path = fs::path(m_Folder) / inFile;
	fs::create_directories(path.parent_path());
	std::ofstream(path) << inText;
}

void WorldTest::Scene(const std::string &inObjects)
{
	Write("Scenes/Test.xml", "<scene>\n" + inObjects + "\n</scene>");
	World::LoadScene("Test");
	World::Frame(0);
}

void WorldTest::Run(double inSeconds, double inFrame) { for (double left = inSeconds; left > inFrame / 2; left -= inFrame) World::Frame(inFrame); }

std::vector<std::string> WorldTest::TakeErrors()
{
	std::vector<std::string> errors = m_Log->GetErrors();
	for (std::string &error : errors)							// The folder's name is no concern of a test
		for (size_t at; (at = error.find(m_Folder + "/")) != error.npos; ) error.erase(at, m_Folder.size() + 1);
	m_Log->Clear();
	return errors;
}
