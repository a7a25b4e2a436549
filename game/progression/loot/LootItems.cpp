#include "game/progression/loot/LootItems.h"
#include "engine/core/Text.h"
#include "game/core/Common.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/progression/loot/LootDefs.h"
#include "game/progression/wallet/GoldWrapper.h"
#include "game/weapons/inventory/Inventory.h"

MoneyItem::MoneyItem(int32_t inAmount) : Item(ItemType::Money, Text(LootDefs::MONEY_COLOR, "+ ", Common::Count(inAmount, "Credit"))), m_Amount(inAmount) { }

void MoneyItem::Consume()
{
	if (PlayerStatus::m_Inventory) PlayerStatus::m_Inventory->AddMoney(m_Amount);
	if (PlayerStatus::m_MissionStatistic != nullptr) PlayerStatus::m_MissionStatistic->m_Other.MoneyLooted += m_Amount;
}

GoldItem::GoldItem(int32_t inAmount)
	: Item(ItemType::Gold, Text(LootDefs::GOLD_COLOR, "+ ", Common::Count(inAmount, "Gold Bar"))), m_Amount(inAmount) { }

void GoldItem::Consume()
{
	GoldWrapper::DepositGold(m_Amount);
	if (PlayerStatus::m_MissionStatistic != nullptr) PlayerStatus::m_MissionStatistic->m_Other.GoldLooted += m_Amount;
}

void GiftItem::Consume()
{
	for (const std::shared_ptr<Item> &item : m_Items) item->Consume();
}

std::vector<std::string> GiftItem::GetMessages() const
{
	std::vector<std::string> messages;
	for (const std::shared_ptr<Item> &item : m_Items)
		for (std::string &message : item->GetMessages()) messages.push_back(std::move(message));
	return messages;
}
