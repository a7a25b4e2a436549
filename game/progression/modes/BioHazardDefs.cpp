#include "game/progression/modes/BioHazardDefs.h"
#include "game/core/settings/DifficultyManager.h"

int32_t BioHazardDefs::GetMoneyReward(BiohazardLength inLength, Difficulty inDifficulty, int32_t inBaseMoneyReward)
{
	return int32_t(DifficultyManager::GetDifficultyInfo(inDifficulty).m_MoneyMul * float(inBaseMoneyReward) * RewardMultiplierMap[int(inLength)]);
}

int32_t BioHazardDefs::GetGoldReward(BiohazardLength inLength, Difficulty inDifficulty, int32_t inBaseGoldReward)
{
	if (inBaseGoldReward < 1) return 0;
	return std::max(1, int32_t(DifficultyManager::GetDifficultyInfo(inDifficulty).m_GoldMul * float(inBaseGoldReward) * RewardMultiplierMap[int(inLength)]));
}
