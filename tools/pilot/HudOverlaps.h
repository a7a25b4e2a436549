#pragma once
#include <string>
#include <vector>

/// Finds parts of the HUD that lie over each other at this moment
struct HudOverlaps
{
	/// Such as "Speech and Use/Prompt", without the pairs that are meant to be so
	static std::vector<std::string> Find();
};
