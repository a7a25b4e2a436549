#pragma once
#include "game/core/settings/DifficultyDefs.h"

/// The length and difficulty that the player has chosen for a bio-hazard run, and their effect on the rewards
class BioHazardDefs
{
public:
	CLASS_ENUM(BiohazardLength, Short, Medium, Long);
	using Difficulty = DifficultyDefs::Difficulty;

	static constexpr float RewardMultiplierMap[] = { 0.27f, 0.66667f, 1 };	///< For each length of a run: the factor on all rewards
	static constexpr int32_t cBaseGoldOfRun = 8;

	STATIC_FIELD(BiohazardLength, CurrentBiohazardLength, BiohazardLength::Short);
	STATIC_FIELD(Difficulty, CurrentBiohazardDifficulty, Difficulty::Medium);	///< Independent of the difficulty in the options

	static int32_t		GetMoneyReward(BiohazardLength inLength, Difficulty inDifficulty, int32_t inBaseMoneyReward);
	/// Returns 0 if the base reward is 0, otherwise at least 1
	static int32_t		GetGoldReward(BiohazardLength inLength, Difficulty inDifficulty, int32_t inBaseGoldReward);
	static int32_t		GetGoldRewardOfRun(BiohazardLength inLength, Difficulty inDifficulty)
	{
		return GetGoldReward(inLength, inDifficulty, cBaseGoldOfRun);
	}
};
