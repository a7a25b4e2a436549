#pragma once
#include "engine/core/Task.h"
#include "game/services/AchievementDefs.h"

/// The summary's panel that announces new achievements, one every four real seconds. It has the labels "Name" and "Value", and a sound
class AchievementPanelMenuScript : public Component
{
public:
	/// Switches the panel on, unless there are no achievements
	void				PresentAchievements(const std::vector<AchievementDefs::ID> &inAchievements);

private:
	Task				Announce(std::vector<AchievementDefs::ID> inAchievements);
	void				LoadAchievement(AchievementDefs::ID inID);
	void				UnloadAchievement();
};
