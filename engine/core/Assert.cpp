#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include <thread>

void ReportBrokenAssertion(const char *inCondition, const char *inFile, int inLine)
{
	Log::Error(inFile, ":", inLine, ": assertion failed: ", inCondition);
}

static const std::thread::id sMainThread = std::this_thread::get_id();
bool IsMainThread() { return std::this_thread::get_id() == sMainThread; }
