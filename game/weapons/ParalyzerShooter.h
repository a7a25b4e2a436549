#pragma once
#include "game/core/TimedObject.h"
#include <optional>

/// What the HUD asks about the paralyzer
class ParalyzerShooter
{
public:
	static std::optional<TimedObject> AvailableIn()							{ return m_AvailableIn; }	///< When it has recharged; none before there is one

	static inline std::optional<TimedObject> m_AvailableIn;
};
