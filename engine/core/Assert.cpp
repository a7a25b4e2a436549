#include "engine/core/Assert.h"
#include "engine/core/Log.h"

void ReportBrokenAssertion(const char *inCondition, const char *inFile, int inLine)
{
	Log::Error(inFile, ":", inLine, ": assertion failed: ", inCondition);
}
