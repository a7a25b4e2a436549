// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/PlayerStatus.h"
#include "game/core/DifficultyDefs.h"
#include "game/core/DifficultySettings.h"
#include "game/core/SlotManager.h"
#include "game/player/DamageManager.h"
#include "game/progression/NewGamePlus.h"
#include <cmath>
#include "engine/core/World.h"

void PlayerStatus::ComputeAndSetPlayerDamageMultipliers(int inDeaths, int inForcedNewGamePlus)
{
	m_DeathCounter = inDeaths;
	const bool hasSlot = SlotManager::GetCurrentSlot() != SlotManager::SlotID::NONE;
	const float cycle = float(inForcedNewGamePlus != -1? inForcedNewGamePlus : hasSlot? std::max(NewGamePlus::Count(), 0) : 0);
	DamageManager::PlayerTakeDamageFromDeadMultiplier = std::pow(0.75f, float(inDeaths)) *std::log10(cycle + 1.8f) * 3.92f;
	DamageManager::PlayerDoDamageMultiplier = (std::pow(2 / 3.0f, cycle) * 0.8f + 0.2f) *DifficultySettings::GetPlayerDoDamageForLevel(CurrentLevel) / DifficultyDefs::CurrentmEnemiesHPMul();
}

COMPONENT(PlayerStatus, .m_Priority = -30);

void PlayerStatus::ReadSavedData() { }
void PlayerStatus::UpdateHP(float, float) { }
void PlayerStatus::Reive() { }
void PlayerStatus::OnCreated() { }
void PlayerStatus::OnDestroyed() { }
