#pragma once
#include "engine/store/DiskWork.h"
#include "engine/store/Store.h"
#include "game/services/GoogleGamesBinding.h"
#include "tests/support/WorldTest.h"

/// Starts the game as often as wanted, each time with what was saved before
struct SavedGameTest : WorldTest
{
	void StartGame()
	{
		World::Restart();
		GoogleGamesBinding::SetCloudSaveFileDirectory(m_Folder + "/Save/Cloud");
		Store::Open(m_Folder + "/Save/Store.db");
		Scene(R"(<object name="Application"><CofferWrapper/><ApplicationStatus/></object>)");
		DiskWork::Finish();													// A test may change the files
	}
};
