#pragma once
#include "engine/core/Field.h"

/// Ways of playing that he takes up on request, as a player does who is after an achievement
ENUM(EHabit, NeverSlowTime, AlwaysSlowTime, NeverHeal, NeverPanic, AimAtHeads, AimAtBodies, PlayByTouch, PlayByPad);

class Habits
{
public:
	void				Add(EHabit inHabit)									{ m_Bits |= 1u << uint32_t(inHabit); }
	bool				Has(EHabit inHabit) const							{ return (m_Bits & (1u << uint32_t(inHabit))) != 0; }

private:
	uint32_t			m_Bits = 0;
};
