#include "game/core/time/Ramp.h"
#include "engine/core/Clock.h"

Task Ramp(float inSeconds, std::function<void (float)> inSet)
{
	for (float passed = 0; passed < inSeconds; passed += Clock::Delta())
	{
		inSet(passed / inSeconds);
		co_await NextFrame();
	}
	inSet(1);
}
