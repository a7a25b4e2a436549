// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/Inventory.h"
#include "engine/core/World.h"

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

bool Inventory::HasWeapon(WeaponID) const { return { }; }
Inventory::WeaponHolder *Inventory::GetActiveWeaponBySize(WeaponSize) { return { }; }
Inventory::WeaponSize Inventory::GetWeaponSizeByUCID(int32_t) const { return { }; }
int32_t Inventory::GetClipSize(WeaponID) const { return { }; }
int32_t Inventory::GetTotalAmmo(WeaponID) const { return { }; }
bool Inventory::IsAmmoFull(WeaponID) const { return { }; }
int Inventory::GetWeaponPriority(const WeaponHolder &) { return { }; }
int32_t Inventory::FindBestWeaponUCID() const { return { }; }
bool Inventory::UpdateUC_ID(WeaponID, int32_t) { return { }; }
void Inventory::DeactivateWeapon(WeaponID) { }
void Inventory::DeactivateAllWeapons() { }
int32_t Inventory::TakeAmmo(WeaponID, int32_t, bool) { return { }; }
void Inventory::GiveAmmo(WeaponID, int32_t) { }
int32_t Inventory::MoveAmmoToClip(WeaponID, int32_t) { return { }; }
void Inventory::UpdateCurrentAmmoInClip(WeaponID, int32_t) { }
void Inventory::UpdateCurrentAmmoTotal(WeaponID, int32_t) { }
void Inventory::UpdateCanHitCurrentWeapon(bool) { }
void Inventory::UpdateZoomCurrentWeapon(bool) { }
void Inventory::ReadSavedData() { }
void Inventory::UpdateDataAfterLoad() { }
void Inventory::UpdateWeaponsAfterLoad() { }
void Inventory::OnCreated() { }
void Inventory::OnEnabled() { }
Task Inventory::LoadLater() { co_return; }
