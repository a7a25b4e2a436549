#pragma once
#include <functional>

/// Work that waits for the disk, done on another thread so that no frame waits. One thing after the other, in the order in which it was begun.
/// For the main thread
namespace DiskWork
{
	/// inThen is called on the main thread when inWork has ended, in a later frame or while the player waits. It may begin more
	void				Begin(std::function<void ()> inWork, std::function<void ()> inThen);
	void				TakeResults();										///< Calls inThen of what has ended
	void				Finish();											///< Waits until nothing is left
	bool				MayWait();											///< False while a frame is worked out: the player would feel it
}
