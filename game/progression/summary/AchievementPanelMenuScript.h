#pragma once
#include "engine/core/Task.h"
#include "game/progression/achievements/AchievementDefs.h"

/// The summary's plate that announces new achievements, one every four real seconds. It has the labels "Name" and "Value", and a sound
class AchievementPanelMenuScript : public Component
{
public:
	void				PresentAchievements(const std::vector<AchievementDefs::ID> &inAchievements); ///< Switches the plate on, unless there are none

private:
	Task				Announce(std::vector<AchievementDefs::ID> inAchievements);
	void				LoadAchievement(AchievementDefs::ID inID);
	void				UnloadAchievement();
};
