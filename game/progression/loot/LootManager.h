#pragma once

/// What enemies leave behind
class LootManager
{
public:
	static void			ForceCollectAllLoot()								{ }	///< All that lies in the level: nothing does yet
};
