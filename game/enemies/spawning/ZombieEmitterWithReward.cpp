#include "game/enemies/spawning/ZombieEmitterWithReward.h"
#include "game/core/saves/SlotManager.h"
#include "game/enemies/body/Human.h"
#include "game/player/PlayerStatus.h"
#include "game/progression/loot/LootManager.h"
#include "game/progression/wallet/GoldWrapper.h"
#include "game/weapons/inventory/Inventory.h"

COMPONENT(ZombieEmitterWithReward);
COMPONENT(ZombieEmitterWithRewardLimitedCarry);
COMPONENT(ZombieEmitterWithRewardLimitedCounter);

void ZombieEmitterWithReward::OnObjectSpawned(SceneObject &ioObject)
{
	ZombieEmitter::OnObjectSpawned(ioObject);
	if (Human *const body = ioObject.Get<Human>()) body->OnDeath.Add(this, [this, body]() { DropReward(body->GetObject()); });
}

void ZombieEmitterWithReward::DropReward(const SceneObject &inZombie)
{
	if (!CanSpawnReward()) return;
	switch (m_Reward)
	{
	case RewardType::Money:		LootManager::ForceSpawnMoney(m_Amount, inZombie); break;
	case RewardType::GoldBar:	LootManager::ForceSpawnGoldBar(m_Amount, inZombie); break;
	case RewardType::Weapon:	LootManager::ForceSpawnWeapon(inZombie); break;
	}
}

bool ZombieEmitterWithRewardLimitedCarry::CanSpawnReward()
{
	switch (m_Reward)
	{
	case RewardType::Money:		return PlayerStatus::m_Inventory && PlayerStatus::m_Inventory->GetMoney() <= m_AmountLimit;
	case RewardType::GoldBar:	return GoldWrapper::GetGoldAmount() <= m_AmountLimit;
	case RewardType::Weapon:	break;
	}
	return false;
}

bool ZombieEmitterWithRewardLimitedCounter::CanSpawnReward()
{
	const int numDropped = SlotManager::GetIntLocal(m_PlayerPrefsID, 0);
	if (numDropped >= m_Counter) return false;
	SlotManager::SetIntLocal(m_PlayerPrefsID, numDropped + 1);
	return true;
}
