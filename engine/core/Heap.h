#pragma once

namespace Heap
{
	/// Returns freed memory to the system. That takes milliseconds, so don't call it during play
	void				Trim();
}
