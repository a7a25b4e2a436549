#include "engine/core/Loading.h"
#include <atomic>
#include <gtest/gtest.h>
#include <thread>

namespace
{
	struct CountingScreen final : Loading::Screen
	{
		void			Begin() override									{ }
		void			Show(const Loading::State &inState) override		{ m_Progress = inState.m_Progress; ++m_NumShown; Loading::Pulse(); }

		float			m_Progress = 0;
		std::atomic<int> m_NumShown = 0;
	};
}

TEST(Loading, TheScreenIsShownWhileTheWorkGoesOn)
{
	CountingScreen screen;
	Loading::SetScreen(&screen);
	for (const char *load : { "the first load", "the second load" })
	{
		SCOPED_TRACE(load);
		screen.m_NumShown = 0;
		Loading::Begin();
		EXPECT_FALSE(Loading::HasShownScreen());
		const auto waitFor = [&](int inTimes)
		{
			return [&screen, inTimes]()
			{
				for (int i = 0; i < 500 && screen.m_NumShown < inTimes; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(10));
			};
		};
		Loading::WaitFor(waitFor(1), { });
		EXPECT_LT(screen.m_Progress, 0) << "nobody knows yet how far it is";
		Loading::WaitFor(waitFor(3), []() { return 0.5f; });
		Loading::End();
		EXPECT_GE(screen.m_NumShown, 3);
		EXPECT_EQ(screen.m_Progress, 0.5f);
	}
	Loading::SetScreen(nullptr);
}
