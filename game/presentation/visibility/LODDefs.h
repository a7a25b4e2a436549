#pragma once
#include "engine/core/Enum.h"

class LODDefs
{
public:
	CLASS_ENUM(LOD, Always, Low, Medium, High, X_Treme);		///< Always stands for contents that are shown at all four levels
	static constexpr int LOD_COUNT = 5;
};
