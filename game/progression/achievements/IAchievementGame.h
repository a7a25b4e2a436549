#pragma once
#include "game/services/AchievementDefs.h"

/// A watcher, which decides whether one achievement is earned
class IAchievementGame
{
public:
	virtual				~IAchievementGame() = default;

	virtual AchievementDefs::Type GetAchievementType() const = 0;
	virtual AchievementDefs::ID GetID() const = 0;
	virtual bool		IsFulfiled() const = 0;								///< Whether it is fulfilled at this moment
};

/// A watcher that is no part of a scene. The database tells it when it is registered and unregistered
class IGlobalAchievement : public IAchievementGame
{
public:
	virtual void		Init()												{ }
	virtual void		Destroy()											{ }
};
