#pragma once
#include "engine/core/Field.h"

/// Ways of playing that the pilot can be told to use (docs/pilot.md)
ENUM(EHabit, NeverSlowTime, AlwaysSlowTime, NeverHeal, NeverPanic, NeverThrow, AimAtHeads, AimAtBodies,
	PlayByTouch, PlayByPad,
	Hurry, HugWalls, PauseOften, LeaveOften, ChangeDifficulty,
	Dawdle, PlayAsBeginner, PressAgain,
	AutoShoot, AutoHeal, LowDetail, GreenBlood, NoSubtitles)				// The habits on this line are options of the game

class Habits
{
public:
	void				Add(EHabit inHabit)									{ m_Bits |= 1u << uint32_t(inHabit); }
	bool				Has(EHabit inHabit) const							{ return (m_Bits & (1u << uint32_t(inHabit))) != 0; }

	/// Switches an option on in the selected slot, and in the running level if there is one. Returns false when the habit isn't an option of the game
	static bool			SetOption(EHabit inHabit);

private:
	uint32_t			m_Bits = 0;
};
