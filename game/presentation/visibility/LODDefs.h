#pragma once
#include "engine/core/Enum.h"

class LODDefs
{
public:
	CLASS_ENUM(LOD, Always, Low, Medium, High, X_Treme);
};
