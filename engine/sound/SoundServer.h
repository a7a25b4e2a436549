#pragma once
#include <alc.h>

/// The way to the system's sound server. A server may hang for minutes, so whatever waits for it does so in the background, one thing after the other
class SoundServer
{
public:
	struct Output															///< Empty when no device could be opened
	{
		ALCdevice *		m_Device = nullptr;
		ALCcontext *	m_Context = nullptr;								///< Not current yet
	};

	static void			Connect();											///< Begins to open a device
	static void			Disconnect(const Output &inOutput);					///< Its context must not be current any more
	static void			SetPaused(const Output &inOutput, bool inIsPaused);
	static bool			IsLost(const Output &inOutput);						///< True after the server has ended, or its last device was unplugged

	static bool			IsDone(double inPatience = 0);						///< Whether all this has been done. Waits for it so many seconds at most
	static Output		TakeOutput();										///< What Connect has opened. Call it only when all is done
};
