#pragma once
#include <algorithm>
#include <atomic>
#include <future>
#include <thread>
#include <vector>

/// Calls inDo(i) for each i below inCount, on several threads. The result must not depend on the order of these calls
template <class Do> void ForAll(size_t inCount, const Do &inDo, size_t inAtOnce = 1, size_t inMostThreads = SIZE_MAX)
{
	std::atomic<size_t> next = 0;
	auto work = [&]()
	{
		for (size_t from; (from = next.fetch_add(inAtOnce)) < inCount; )
			for (size_t i = from; i < std::min(inCount, from + inAtOnce); ++i) inDo(i);
	};
	std::vector<std::jthread> others;
	const size_t numThreads = std::min<size_t>({ std::thread::hardware_concurrency(), (inCount + inAtOnce - 1) / inAtOnce, inMostThreads });
	for (size_t i = 1; i < numThreads; ++i) others.emplace_back(work);
	work();
}

/// Like ForAll, but in the background and on few threads, to leave processors to the game. The future's destructor waits for the end
template <class Do> [[nodiscard]] std::future<void> ForAllInBackground(size_t inCount, Do inDo)
{
	static constexpr size_t cMostThreads = 3;
	return std::async(std::launch::async, [inCount, inDo]() { ForAll(inCount, inDo, 1, cMostThreads); });
}
