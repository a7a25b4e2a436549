#include "engine/core/Log.h"
#include <gtest/gtest.h>
#include <optional>

TEST(LogTest, ARecorderMayEndBeforeANewerOne)
{
	Log::Recorder first;
	std::optional<Log::Recorder> second(std::in_place), third(std::in_place);
	second.reset();
	Log::Info("for the third");
	EXPECT_EQ(third->m_Lines.size(), 1u);
	third.reset();
	Log::Info("for the first");
	EXPECT_EQ(first.m_Lines.size(), 1u);
}
