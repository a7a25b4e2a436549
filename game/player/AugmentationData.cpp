#include "game/player/AugmentationData.h"
#include "game/player/DamageManager.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"

void AugmentationData::Update()
{
	DamageManager::PlayerTakeDamageFromAugmentationMultiplier = 1 / MaximumHPMul;	// More health is implemented as less damage
	if (PlayerStatus::m_Inventory)
		for (WeaponDefs::WeaponHolder &holder : PlayerStatus::m_Inventory->m_Weapons) holder.m_AmmoMax = int32_t(CarryMul * float(holder.m_AmmoMaxOriginal));
}
