#include "engine/core/Loading.h"
#include <atomic>
#include <gtest/gtest.h>
#include <thread>

namespace
{
	struct CountingScreen final : Loading::Screen
	{
		void			Begin() override									{ }
		void			Show(double, float inProgress) override				{ m_Progress = inProgress; ++m_NumShown; Loading::Pulse(); }

		float			m_Progress = 0;
		std::atomic<int> m_NumShown = 0;
	};
}

TEST(Loading, TheScreenIsShownWhileTheWorkGoesOn)
{
	CountingScreen screen;
	Loading::SetScreen(&screen);
	Loading::Begin();
	auto work = [&]() { for (int i = 0; i < 500 && screen.m_NumShown < 3; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10)); };
	Loading::WaitFor(work, []() { return 0.5f; });
	Loading::End();
	Loading::SetScreen(nullptr);
	EXPECT_GE(screen.m_NumShown, 3);
	EXPECT_EQ(screen.m_Progress, 0.5f);
}
