#pragma once
#include "engine/core/Event.h"

/// The program as the device sees it
namespace App
{
	extern Event<void (bool)> OnPaused;									///< True when the player leaves the program, false when he is back
	extern Event<void ()> OnQuit;										///< Once, before anything is torn down

	void			Quit();												///< After this frame
	bool			IsQuitting();
	void			SetTargetFrameRate(int inFrames);					///< 0: as the display wants it
	int				GetTargetFrameRate();
	void			OpenAddress(std::string_view inAddress);			///< http and https only, in the device's browser
	std::string		GetSystemName();									///< "Linux 6.1"
	std::string		GetDataFolder();									///< Where this player's files belong; made when missing
}
