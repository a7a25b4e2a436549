#pragma once
#include "game/progression/loot/LootItems.h"

/// The texts and constants of loot. What drops, and how often, is set in content/Kit/Loot.xml
class LootDefs
{
public:
	// ---- Colour codes of reward texts
	static constexpr const char *MONEY_COLOR = "[FFFFFF]", *GOLD_COLOR = "[FFCC00]", *WEAPON_COLOR_NORMAL = "[FA4646]";

	static constexpr int32_t MONEY_COMPENSATION = 5000, GOLD_COMPENSATION = 5;

	// ---- Kills since the last drop of a kind after which the next one is certain
	static constexpr float CURRENCY_DROP_MAGIC_NUMBER = 50, WEAPON_DROP_MAGIC_NUMBER = 300;

	static std::shared_ptr<GiftItem> CreateGiftFrom(std::shared_ptr<Item> inItem, int32_t inMoney, int32_t inGold); ///< Leaves out what is none or 0
	static std::shared_ptr<GiftItem> CreateCompensation();					///< In place of a weapon, when all are fully upgraded
};
