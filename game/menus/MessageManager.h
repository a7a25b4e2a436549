#pragma once
#include "engine/core/Event.h"

/// The lines of the HUD that tell what has just happened
class MessageManager
{
public:
	static inline Event<void (const std::string &inText, float inDuration)> OnMessage;

	static void			AddMessage(const std::string &inText, float inDuration)		{ OnMessage.Raise(inText, inDuration); }	///< Seconds
};
