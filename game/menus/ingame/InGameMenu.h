#pragma once
#include "engine/core/Event.h"
#include "game/progression/modes/GameMode.h"

/// The menu over a running level
class InGameMenu
{
public:
	static inline Event<void (GameMode inMode, int inScore, int inCombos, float inScoreMultiplier)> OnStatistics;

	static void			StartStatistics(GameMode inMode, int inScore, int inCombos, float inScoreMultiplier)	{ OnStatistics.Raise(inMode, inScore, inCombos, inScoreMultiplier); }	///< The mission's summary

	STATIC_FIELD(bool, IsEnabled);											///< The menu button opens it
};
