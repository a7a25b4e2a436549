#include "tests/support/WorldTest.h"
#include <filesystem>

using TemplatesTest = WorldTest;

/// Many templates are loaded only when they are first needed, such as a grenade at its first throw
TEST_F(TemplatesTest, EveryTemplateLoadsWithoutAnError)
{
	int count = 0;
	for (const auto &entry : std::filesystem::recursive_directory_iterator(PROJECT_CONTENT))
	{
		if (entry.path().extension() != ".xml" || Resources::ReadFile(entry.path()).find("<template") == std::string::npos) continue;
		Resources::Load<Template>(Resources::GetPathOf(entry.path().string()))->GetObject();
		EXPECT_EQ(TakeErrors(), std::vector<std::string>()) << entry.path();
		++count;
	}
	EXPECT_GT(count, 100);
}
