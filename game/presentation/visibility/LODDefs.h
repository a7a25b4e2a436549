#pragma once
#include "engine/core/Enum.h"

class LODDefs
{
public:
	CLASS_ENUM(LOD, Always, Low, Medium, High, X_Treme);		///< Always marks what is shown at each of the other four
	static constexpr int LOD_COUNT = 5;
};
