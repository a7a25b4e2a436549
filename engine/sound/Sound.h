#pragma once

/// The device that makes sounds heard. Closed, all sources run just the same
namespace Sound
{
	bool			Open();													///< False, and one line in the log, when there is none
	void			Close();
	void			SetPaused(bool inIsPaused);								///< While no frames run, because the player has left the program
}
