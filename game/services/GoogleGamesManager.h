#pragma once
#include "engine/core/Event.h"

/// What the games service answers
class GoogleGamesManager
{
public:
	static inline Event<void ()> OnSignInSucceeded;
	static inline Event<void (int inStatusCode, int inSaveSlot)> OnCloudLoadSucceeded;	///< The slot's dictionary is in place
};
