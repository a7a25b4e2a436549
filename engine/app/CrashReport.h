#pragma once

namespace CrashReport
{
	/// From now on, a crash writes its call stack to the end of the log (see docs/testing.md)
	void				Begin();
}
