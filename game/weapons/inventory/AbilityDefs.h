#pragma once
#include "engine/core/Field.h"

class AbilityDefs
{
public:
	CLASS_ENUM(AbilityID, BulletTime);

	struct SpecialAbility
	{
		FIELD(AbilityID, m_AbilityID);
		FIELD(float, m_Duration, 10);												///< Seconds
		FIELD(float, m_Recast, 30);
		FIELD(float, m_Modifier, 1);
	};
};
