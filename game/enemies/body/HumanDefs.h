#pragma once
#include "engine/core/Enum.h"

class HumanDefs
{
public:
	CLASS_ENUM(HumanState, Normal, Prone, DeadFront, DeadBack)				///< Of a body
};
