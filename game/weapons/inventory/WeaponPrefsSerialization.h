#pragma once
#include "game/weapons/inventory/WeaponXMLSerialization.h"

/// The weapons of a save slot. Only the progress is saved; everything else comes from the definitions at each load
namespace WeaponPrefsSerialization
{
	using WeaponProperty = WeaponXMLSerialization::WeaponProperty;

	struct Weapon
	{
						Weapon() = default;
		/// Copies all values of the definition, and adds texts where the definition has none
		explicit		Weapon(const WeaponXMLSerialization::Weapon &inDefinition);

		XML_FIELD("WeaponID", WeaponDefs::WeaponID, WeaponID);
		XML_FIELD("purchaseState", bool, PurchaseState);
		XML_FIELD("bulletCount", int32_t, BulletCount);
		XML_FIELD("damageLevel", int32_t, DamageLevel);
		XML_FIELD("weaponSlot", int32_t, WeaponSlot);
		XML_FIELD("reloadLevel", int32_t, ReloadLevel);
		XML_FIELD("magazineLevel", int32_t, MagazineLevel);
		XML_FIELD("piercingLevel", int32_t, PiercingLevel);
		XML_FIELD("accuracyLevel", int32_t, AccuracyLevel);

		std::string		Name, Info, Sprite, CartridgeName, CartridgePriceInfo, CartridgeSprite;
		float			Price = 0, PriceGold = 0, CartridgePrice = 0;
		int32_t			CartridgeBuyAmount = 0, AmmoMaxCount = 0, WeaponSlotPossible = 0;
		std::vector<WeaponProperty> Damages, Reloads, Magazines, Accuracies, Piercinges;
	};

	struct WeaponList
	{
		static constexpr const char *cRootName = "weapons";
						WeaponList() = default;
		explicit		WeaponList(int inCount)										: Weapons(std::max(inCount, 0)) { }
		void			ClearWeapons()												{ Weapons.clear(); }

		XML_FIELD("weapon", std::vector<Weapon>, Weapons);
	};
}
