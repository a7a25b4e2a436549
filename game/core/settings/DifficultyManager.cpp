#include "game/core/settings/DifficultyManager.h"
#include "engine/core/World.h"
#include "game/core/settings/GameSettings.h"
#include "game/player/DamageManager.h"
#include "game/player/PlayerStatus.h"
#include "game/progression/modes/BioHazardManager.h"

COMPONENT(DifficultyManager);

using Difficulty = DifficultyDefs::Difficulty;

static constexpr DifficultyManager::DifficultyInfo cDifficultyMap[] =
{
	{ 0.3f, 0.5f, 0.5f, 0.5f, 0.5f },										// Easy
	{ 1, 1, 1, 1, 1 },
	{ 2, 1.5f, 1.5f, 1.5f, 1.3f },
	{ 4, 2, 2, 2, 1.7f }													// Hell
};

void DifficultyManager::OnCreated()
{
	DamageManager::m_BlastsKeepUp = m_BlastsKeepUp;
	UpdateDifficultyToDefs(DifficultySettings());
	// Computes these multipliers again, since the warp has used the last level's difficulty for them
	PlayerStatus::ComputeAndSetPlayerDamageMultipliers(PlayerStatus::m_DeathCounter, -1);
}

const DifficultyManager::DifficultyInfo &DifficultyManager::GetDifficultyInfo(Difficulty inDifficulty) { return cDifficultyMap[int(inDifficulty)]; }

Difficulty DifficultyManager::DifficultySettings() { return GameSettings::Defaults().m_Difficulty; }

void DifficultyManager::SetupDifficulty(Difficulty inDifficulty)
{
	GameSettings::Defaults().m_Difficulty = inDifficulty;
	GameSettings::SaveSettings();
	if (BioHazardManager::IsBioHazardRunning) return;						// A bio-hazard mission has its own difficulty, on which its pay depends
	UpdateDifficultyToDefs(inDifficulty);
	PlayerStatus::ComputeAndSetPlayerDamageMultipliers(PlayerStatus::m_DeathCounter, DamageManager::m_ForcedNewGamePlus);
}

void DifficultyManager::UpdateDifficultyToDefs(Difficulty inDifficulty)
{
	const DifficultyInfo &info = GetDifficultyInfo(inDifficulty);
	DifficultyDefs::SetDifficulty(info.m_PlayerIncommingDamageMul, info.m_EnemiesHPMul, info.m_MoneyMul, info.m_GoldMul, info.m_LootMul);
}

Difficulty DifficultyManager::ConvertDifficulty(std::string_view inText)
{
	Difficulty difficulty = Difficulty::Medium;
	FromName(inText, difficulty);
	return difficulty;
}
