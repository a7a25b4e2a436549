#include "game/weapons/inventory/WeaponPrefsSerialization.h"
#include "engine/core/Text.h"

using namespace WeaponPrefsSerialization;

/// The first level has the value itself, as a number or in percent. The others tell how much better they are
static std::vector<WeaponProperty> Describe(std::vector<WeaponProperty> inLevels, const char *inWhat, bool isFactor = true)
{
	for (WeaponProperty &level : inLevels)
	{
		const float base = inLevels.front().Value;
		const long percent = std::lround((&level == &inLevels.front()? level.Value : level.Value / base - 1) * 100);
		if (&level != &inLevels.front())
		{
			level.ShortInfo = Text("+", percent, " %");
			level.Info = Text(percent, " % more ", inWhat);
		}
		else level.ShortInfo = isFactor? Text(percent, " %") : Text(level.Value);
	}
	return inLevels;
}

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

	Damages = Describe(d.Damages, "damage", false);
	Reloads = Describe(d.Reloads, "reload speed");
	Magazines = Describe(d.Magazines, "rounds", false);
	Accuracies = Describe(d.Accuracies, "accuracy");
	Piercinges = Describe(d.Piercinges, "piercing");
}
