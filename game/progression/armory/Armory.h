#pragma once
#include "game/progression/armory/WeaponTrack.h"

/// What the armory sells, without its screens. A trade that can't be made gives false and changes nothing.
/// One that is made brings payment and goods to the disk in one save
namespace Armory
{
	using Weapon = WeaponPrefsSerialization::Weapon;

	enum class Bonus { AutoHeal, Explosive, Pack0, Pack1, Pack2, Pack3 };
	inline constexpr Bonus cBonuses[] = { Bonus::AutoHeal, Bonus::Explosive, Bonus::Pack0, Bonus::Pack1, Bonus::Pack2, Bonus::Pack3 };
	inline constexpr int cPrimarySlot = 1, cSecondarySlot = 2, cExplosiveSlot = 3;

	// ---- Weapons
	bool				CostsGold(const Weapon &inWeapon);
	bool				CanBuy(const Weapon &inWeapon);
	bool				PurchaseWeapon(Weapon &ioWeapon);					///< Equips it, too, if it can be
	bool				CanEquip(const Weapon &inWeapon);					///< Explosives need their slot
	bool				EquipItem(Weapon &ioWeapon);
	void				EquipGrenade();										///< The frag grenade, if it is owned and its slot is bought and empty
	Weapon *			GetEquipped(int inSlot);

	// ---- Upgrades
	bool				CanUpgrade(const Weapon &inWeapon, const WeaponTrack &inTrack);
	bool				PurchaseUpgrade(Weapon &ioWeapon, const WeaponTrack &inTrack);

	// ---- Ammunition, by the pack
	int32_t				GetCapacity(const Weapon &inWeapon);				///< With the leg augmentation
	bool				NeedsAmmunition(const Weapon &inWeapon);
	bool				CanBuyAmmunition(const Weapon &inWeapon);
	bool				CanSellAmmunition(const Weapon &inWeapon);
	bool				BuyAmmunition(Weapon &ioWeapon);
	bool				SellAmmunition(Weapon &ioWeapon);

	// ---- Bonuses, for gold bars
	int32_t				GetPrice(Bonus inBonus);
	bool				IsOwned(Bonus inBonus);								///< A pack is when all its weapons are fully upgraded
	bool				PurchaseBonus(Bonus inBonus);
}
