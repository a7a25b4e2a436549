#pragma once
#include "engine/core/SceneObject.h"

/// Decides what dying enemies drop
class LootManager : public Component
{
public:
	// ---- Fixed rewards. False when nothing was dropped, as in a level without a manager
	static bool			ForceSpawnMoney(int32_t inAmount, const SceneObject &inPlace);
	static bool			ForceSpawnGoldBar(int32_t inAmount, const SceneObject &inPlace);
	static bool			ForceSpawnWeapon(const SceneObject &inPlace);

	static void			ForceCollectAllLoot();								///< All that lies in the level
};
