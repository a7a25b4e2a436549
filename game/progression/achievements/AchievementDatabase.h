#pragma once
#include "engine/core/Component.h"
#include "game/progression/achievements/GlobalGuards.h"

/// The watchers of a level, and which achievements are earned. At the mission's end it asks every watcher; the summary reports the results.
/// Without a database every question answers false, 0 or nothing
class AchievementDatabase : public Component
{
public:
	using Holder = AchievementDefs::AchievementHolder;

	static bool			RegisterAchievementWatcher(IAchievementGame &inWatcher); ///< False when it is there already
	static bool			UnregisterAchievementWatcher(IAchievementGame &inWatcher); ///< False when it isn't
	static bool			RegisterGlobalAchievementWatcher(IGlobalAchievement &inWatcher);
	static bool			UnregisterGlobalAchievementWatcher(IGlobalAchievement &inWatcher);

	static void			MissionFinished();
	STATIC_FIELD(bool, IsMissionFinished);

	static std::vector<Holder> GetNewFulfiledPlusGlobalAchievements();		///< Of this level's watchers, also those earned before; global ones last
	static bool			HasMissionAchievements();							///< Whether this level has any of its own
	static int			GetActualFulfiledWatchersCount();					///< Of this level's guards, as they answer now
	static bool			IsAchievementFulfiled(AchievementDefs::ID inID);
	static float		GetFulfiledRelative();								///< The part of all achievements that is earned

private:
	void				OnCreated() override;
	void				OnDestroyed() override;
	Holder *			FindHolder(AchievementDefs::ID inID);

	std::vector<IAchievementGame *> m_AchievementWatchers;					///< The level's guards, newest first, then the global ones
	std::vector<AchievementGuardBaseGlobal> m_GlobalAchievementWatchers;
	std::vector<Holder>	m_AllAchievements;

	STATIC_FIELD(Ref<AchievementDatabase>, m_THIS);
};
