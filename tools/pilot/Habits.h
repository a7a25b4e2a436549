#pragma once
#include "engine/core/Field.h"

/// Ways of playing that he takes up on request (docs/pilot.md)
ENUM(EHabit, NeverSlowTime, AlwaysSlowTime, NeverHeal, NeverPanic, NeverThrow, AimAtHeads, AimAtBodies,
	PlayByTouch, PlayByPad,
	Hurry, HugWalls, PauseOften, ChangeDifficulty,
	AutoShoot, AutoHeal, LowDetail, GreenBlood, NoSubtitles)				// Options of the game

class Habits
{
public:
	void				Add(EHabit inHabit)									{ m_Bits |= 1u << uint32_t(inHabit); }
	bool				Has(EHabit inHabit) const							{ return (m_Bits & (1u << uint32_t(inHabit))) != 0; }

	/// Ticks it in the selected slot, and in the running level if there is one. False when it is none of the game's options
	static bool			SetOption(EHabit inHabit);

private:
	uint32_t			m_Bits = 0;
};
