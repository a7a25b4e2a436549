#include "game/weapons/inventory/WeaponPrefsSerialization.h"

using namespace WeaponPrefsSerialization;

Weapon::Weapon(const WeaponXMLSerialization::Weapon &inDefinition)
{
	const auto &d = inDefinition;
	WeaponID = d.WeaponID;
	PurchaseState = d.PurchaseState;
	BulletCount = d.BulletCount;
	DamageLevel = d.DamageLevel;
	WeaponSlot = d.WeaponSlot;
	ReloadLevel = d.ReloadLevel;
	MagazineLevel = d.MagazineLevel;
	PiercingLevel = d.PiercingLevel;
	AccuracyLevel = d.AccuracyLevel;

	Name = d.Name;
	Info = d.Info;
	Sprite = d.Sprite;
	CartridgeName = d.CartridgeName;
	CartridgePriceInfo = d.CartridgePriceInfo;
	CartridgeSprite = d.CartridgeSprite;
	Price = d.Price;
	PriceGold = d.PriceGold;
	CartridgePrice = d.CartridgePrice;
	CartridgeBuyAmount = d.CartridgeBuyAmount;
	AmmoMaxCount = d.AmmoMaxCount;
	WeaponSlotPossible = d.WeaponSlotPossible;

	Damages = d.Damages;
	Reloads = d.Reloads;
	Magazines = d.Magazines;
	Accuracies = d.Accuracies;
	Piercinges = d.Piercinges;
}
