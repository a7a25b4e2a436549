#pragma once
#include "engine/core/Event.h"
#include <functional>

/// The callbacks with which a terminal gets the result of its minigame
struct IMiniGameDelegates
{
	using OnSuccessDelegate = std::function<void (int32_t inMoneyReward)>;
	using OnFailedDelegate = std::function<void ()>;
};

/// A puzzle on a screen of its own, played while the game is paused. InGameMenu opens and closes it
class IMiniGame
{
public:
	virtual				~IMiniGame() = default;

	virtual void		SetParameter(const std::string &inParameter) = 0;	///< Each screen has its own format for the parameter
	virtual void		StartMiniGame() = 0;								///< Starts a new game with the last parameter
	virtual void		StopMiniGame() = 0;									///< Stops the idle animation
	virtual int32_t		GetMoneyReward() const = 0;							///< The reward that a success would pay now

	Event<void (int32_t inMoneyReward)> OnSuccess;
	Event<void ()>		OnFailed;
	Event<void ()>		OnClosed;
};
