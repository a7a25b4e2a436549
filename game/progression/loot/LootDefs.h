#pragma once
#include "game/progression/loot/LootItems.h"

/// Colour codes, amounts and basic chances of loot. content/Kit/Loot.xml has the kinds of loot, and factors on these chances for types of enemies
class LootDefs
{
public:
	// ---- Colour codes for texts
	static constexpr const char *MONEY_COLOR = "[FFFFFF]", *GOLD_COLOR = "[FFCC00]", *WEAPON_COLOR_NORMAL = "[FA4646]";

	static constexpr int32_t MONEY_COMPENSATION = 5000, GOLD_COMPENSATION = 5;

	// ---- Number of kills since the last drop of a kind at which the basic chance of the next drop reaches 100 %
	static constexpr float CURRENCY_DROP_MAGIC_NUMBER = 50, WEAPON_DROP_MAGIC_NUMBER = 300;

	/// Puts the item, credits and gold bars into one gift, without a null item and without amounts of 0
	static std::shared_ptr<GiftItem> CreateGiftFrom(std::shared_ptr<Item> inItem, int32_t inMoney, int32_t inGold);
	static std::shared_ptr<GiftItem> CreateCompensation();					///< Returns a gift that replaces a weapon when all weapons are fully upgraded
};
