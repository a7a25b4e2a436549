#pragma once
#include "game/progression/achievements/AchievementDefs.h"

/// A watcher: it decides one achievement
class IAchievementGame
{
public:
	virtual				~IAchievementGame() = default;

	virtual AchievementDefs::Type GetAchievementType() const = 0;
	virtual AchievementDefs::ID GetID() const = 0;
	virtual bool		IsFulfiled() const = 0;								///< At this moment
};
