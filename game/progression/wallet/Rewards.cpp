#include "game/progression/wallet/Rewards.h"
#include "engine/core/Text.h"
#include "game/core/Common.h"
#include "game/menus/hud/LootRewardGUI.h"
#include "game/progression/wallet/GoldWrapper.h"
#include "game/progression/loot/LootDefs.h"

int Rewards::GetGoldBarReward(LevelLoaderData::Levels inLevel)
{
	using enum LevelLoaderData::Levels;
	switch (inLevel)
	{
	case Daily00:	return 4;
	case Daily01:	return 3;
	case Daily02:	return 5;
	case Daily03:	return 2;
	case Daily04:	return 1;
	default:		return 0;
	}
}

bool Rewards::GiveGoldBarReward(LevelLoaderData::Levels inLevel)
{
	const int amount = GetGoldBarReward(inLevel);
	if (amount == 0 || !GoldWrapper::DepositGold(amount)) return false;
	LootRewardGUI::ShowReward(Text(LootDefs::GOLD_COLOR, "+ ", Common::Count(amount, "Gold Bar")));
	return true;
}
