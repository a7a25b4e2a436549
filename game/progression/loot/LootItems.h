#pragma once
#include "game/weapons/inventory/Item.h"
#include <memory>

/// Credits
class MoneyItem : public Item
{
public:
	explicit			MoneyItem(int32_t inAmount);

	void				Consume() override;
	int32_t				Amount() const										{ return m_Amount; }

private:
	int32_t				m_Amount;
};

/// Gold bars
class GoldItem : public Item
{
public:
	explicit			GoldItem(int32_t inAmount);

	void				Consume() override;
	int32_t				Amount() const										{ return m_Amount; }

private:
	int32_t				m_Amount;
};

/// Several items in one pick-up
class GiftItem : public Item
{
public:
	using List = std::vector<std::shared_ptr<Item>>;

	explicit			GiftItem(List inItems)								: Item(ItemType::Gift, "Gift"), m_Items(std::move(inItems)) { }

	void				Consume() override;
	std::vector<std::string> GetMessages() const override;					///< Returns the messages of all items in the gift
	const List &		Items() const										{ return m_Items; }

private:
	List				m_Items;
};
