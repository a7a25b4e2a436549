#pragma once
#include "engine/core/Field.h"

class DailyBonus
{
public:
	STATIC_FIELD(bool, m_ShowPanelAfterLoad);
};
