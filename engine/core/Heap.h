#pragma once

namespace Heap
{
	/// Gives freed memory back to the system. It takes milliseconds: for the end of a load
	void				Trim();
}
