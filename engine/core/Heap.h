#pragma once

namespace Heap
{
	void				Trim();												///< Gives freed memory back to the system. It takes milliseconds: for the end of a load
}
