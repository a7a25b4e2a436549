#include "game/world/pickups/Finds.h"
#include "game/core/Checking.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/menus/hud/MessageManager.h"
#include "game/player/PlayerStatus.h"
#include "game/weapons/inventory/Inventory.h"

static constexpr float cMessageTime = 2;									// Seconds

StatisticData &GetMissionStatistic()
{
	Checking::NullCheck(PlayerStatus::m_MissionStatistic, "MissionStatistic");
	return *PlayerStatus::m_MissionStatistic;
}

void ShowPickUpMessage(const std::string &inText)
{
	MessageManager::AddMessage(inText, cMessageTime);
}

void GiveMoney(int32_t inAmount)
{
	PlayerStatus::m_Inventory->AddMoney(inAmount);
	ShowPickUpMessage(Text("+", inAmount, "$"));
}
