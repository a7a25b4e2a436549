#pragma once
#include <string>
#include <vector>

/// The real keyboard, mouse, screen and gamepads
namespace Devices
{
	void		Read(bool inDoCount);								///< All that they have done since the last frame. While a script plays they don't count
	extern std::vector<std::string> gPads;							///< Names of those that are connected
}
