#pragma once
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "tests/support/PrintNames.h"
#include <gtest/gtest.h>
#include <memory>

/// A fresh world for each test, with a content folder of its own before the project's. An error that the test doesn't take fails it
struct WorldTest : testing::Test
{
	void					SetUp() override;
	void					TearDown() override;

	void					Write(const std::string &inFile, const std::string &inText);		///< Below the test's content folder
	void					Scene(const std::string &inObjects);								///< Loads a scene of these objects and runs one frame of 0 s
	static void				Run(double inSeconds, double inFrame = 0.02);
	std::vector<std::string> TakeErrors();

	std::string				m_Folder;
	std::unique_ptr<Log::Recorder> m_Log;
};
