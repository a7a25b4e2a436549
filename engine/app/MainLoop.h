#pragma once

/// Runs frame after frame until the game quits. While the player is away, it runs frames only to redraw the window
namespace MainLoop
{
	/// Starts to receive the system's events. Call this before the window opens, since the player may already quit while it opens
	void				Listen();
	void				StopListening();
	void				NoteMissingKeyboard();								///< Call this after the window has opened
	void				Run();
	bool				IsRunning();										///< True after Run has begun. Rehearsals and most tests run frames without it
}
