#include "game/progression/wallet/Rewards.h"
#include "engine/core/Text.h"
#include "game/core/Common.h"
#include "game/core/levels/Mission.h"
#include "game/menus/hud/LootRewardGUI.h"
#include "game/progression/wallet/GoldWrapper.h"
#include "game/progression/loot/LootDefs.h"

int Rewards::GetGoldBarReward(LevelLoaderData::Levels inLevel)
{
	const Mission *const mission = Mission::Find(inLevel);
	return mission != nullptr? mission->m_GoldBars : 0;
}

bool Rewards::GiveGoldBarReward(LevelLoaderData::Levels inLevel)
{
	const int amount = GetGoldBarReward(inLevel);
	if (amount == 0 || !GoldWrapper::DepositGold(amount)) return false;
	LootRewardGUI::ShowReward(Text(LootDefs::GOLD_COLOR, "+ ", Common::Count(amount, "Gold Bar")));
	return true;
}
