#include "game/weapons/Inventory.h"

COMPONENT(Inventory);

const WeaponDefs::WeaponHolder *Inventory::FindWeapon(WeaponDefs::WeaponID inWeapon) const
{
	for (const WeaponDefs::WeaponHolder &holder : m_Weapons) if (holder.m_WeaponID == inWeapon) return &holder;
	return nullptr;
}

bool Inventory::RegisterWeapon(int32_t inSlot, WeaponDefs::WeaponID inWeapon, int32_t inClipSize, int32_t inAmmoMax)
{
	if (IsWeaponRegistered(inWeapon)) return false;
	m_Weapons.emplace_back(inWeapon, 0, inClipSize, inAmmoMax, inSlot);
	return true;
}

void Inventory::ActivateWeapon(WeaponDefs::WeaponID inWeapon, bool)
{
	WeaponDefs::WeaponHolder *const holder = GetWeapon(inWeapon);
	if (holder == nullptr) return;
	holder->m_Enabled = true;
	OnWeaponAvailable.Raise(inWeapon);
}
