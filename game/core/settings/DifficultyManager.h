#pragma once
#include "engine/core/Component.h"
#include "game/core/settings/DifficultyDefs.h"

/// Brings the difficulty of the player's options into play; one in each level
class DifficultyManager : public Component
{
public:
	struct DifficultyInfo
	{
		float			m_PlayerIncommingDamageMul, m_EnemiesHPMul, m_MoneyMul, m_GoldMul, m_LootMul;
	};

	static DifficultyDefs::Difficulty DifficultySettings();								///< Of the player's options
	static void			SetupDifficulty(DifficultyDefs::Difficulty inDifficulty);	///< Into the options, the selected slot and the game
	static void			UpdateDifficultyToDefs(DifficultyDefs::Difficulty inDifficulty);	///< Into the game only
	static const DifficultyInfo &GetDifficultyInfo(DifficultyDefs::Difficulty inDifficulty);
	static DifficultyDefs::Difficulty ConvertDifficulty(std::string_view inText);	///< Medium when there is none of this name

private:
	void				OnCreated() override;
};
