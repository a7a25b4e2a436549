#include "game/progression/achievements/guards/AchievementGuardBase.h"
#include "engine/core/Log.h"
#include "game/core/saves/MissionStatistic.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/progression/achievements/AchievementDatabase.h"
#include "game/weapons/shooting/fp_FPSShooter.h"

void AchievementGuardBase::OnEnabled()
{
	if (m_AchievementID != AchievementDefs::ID::Error) AchievementDatabase::RegisterAchievementWatcher(*this);
}

void AchievementGuardBase::OnDisabled() { AchievementDatabase::UnregisterAchievementWatcher(*this); }

const MissionStatistic &AchievementGuardBase::GetStatistic()
{
	static const MissionStatistic cEmpty;
	return PlayerStatus::m_MissionStatistic != nullptr? *PlayerStatus::m_MissionStatistic : cEmpty;
}

std::vector<fp_FPSShooter *> AchievementGuardBase::GetShooters()
{
	std::vector<fp_FPSShooter *> shooters;
	if (PlayerStatus::m_Player) shooters = PlayerStatus::m_Player->GetObject().GetAllBelow<fp_FPSShooter>(EInactive::Include);
	if (shooters.empty()) Log::Error("No Shooters Found!");
	return shooters;
}
