#pragma once
#include "game/core/settings/DifficultyDefs.h"
#include "tools/pilot/Senses.h"
#include <random>

/// When somebody who is often called away opens the pause: most of all after lines, in fights, and while the controls are taken from him
class Interruptions
{
public:
	explicit			Interruptions(uint64_t inSeed)						: m_Chance(uint32_t(inSeed)) { }
	bool				IsDue(double inFrameTime);
	bool				IsBadMoment()										{ return Roll() < 0.5; }
	double				GetLength()											{ return 0.5 + Roll() * 3; }	///< Seconds
	DifficultyDefs::Difficulty PickDifficulty()								{ return DifficultyDefs::Difficulty(m_Chance() % 3); }	///< All but the worst

private:
	double				Roll()												{ return double(m_Chance() % 10000) / 10000; }

	std::mt19937		m_Chance;											///< His own, so that he doesn't change the game's
	PilotTimer			m_Patience;
};
