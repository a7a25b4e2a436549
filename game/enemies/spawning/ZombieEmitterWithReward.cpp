#include "game/enemies/spawning/ZombieEmitterWithReward.h"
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
	if (CanSpawnReward() && SpawnReward(inZombie)) ++m_NumLying;
}

bool ZombieEmitterWithReward::SpawnReward(const SceneObject &inZombie)
{
	const auto onGiven = [self = Ref<ZombieEmitterWithReward>(this)]()
	{
		if (!self) return;
		--self->m_NumLying;
		self->OnRewardGiven();
	};
	switch (m_Reward)
	{
	case RewardType::Money:		return LootManager::ForceSpawnMoney(m_Amount, inZombie, onGiven);
	case RewardType::GoldBar:	return LootManager::ForceSpawnGoldBar(m_Amount, inZombie, onGiven);
	case RewardType::Weapon:	return LootManager::ForceSpawnWeapon(inZombie, onGiven);
	}
	return false;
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
