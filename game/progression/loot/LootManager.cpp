#include "game/progression/loot/LootManager.h"

// STAND-IN: there is no pick-up to drop yet

bool LootManager::ForceSpawnMoney(int32_t, const SceneObject &) { return false; }
bool LootManager::ForceSpawnGoldBar(int32_t, const SceneObject &) { return false; }
bool LootManager::ForceSpawnWeapon(const SceneObject &) { return false; }
void LootManager::ForceCollectAllLoot() { }
