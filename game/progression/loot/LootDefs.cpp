#include "game/progression/loot/LootDefs.h"

std::shared_ptr<GiftItem> LootDefs::CreateGiftFrom(std::shared_ptr<Item> inItem, int32_t inMoney, int32_t inGold)
{
	GiftItem::List items;
	if (inItem != nullptr) items.push_back(std::move(inItem));
	if (inMoney >= 1) items.push_back(std::make_shared<MoneyItem>(inMoney));
	if (inGold >= 1) items.push_back(std::make_shared<GoldItem>(inGold));
	return std::make_shared<GiftItem>(std::move(items));
}

std::shared_ptr<GiftItem> LootDefs::CreateCompensation() { return CreateGiftFrom(nullptr, MONEY_COMPENSATION, GOLD_COMPENSATION); }
