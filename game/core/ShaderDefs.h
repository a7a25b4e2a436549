#pragma once
#include "engine/core/Enum.h"

class ShaderDefs
{
public:
	CLASS_ENUM(Quality, Low = 200, Medium = 400, High = 600, X_Treme = 1000)	///< The most that shaders may do: see Picture::SetMaxShaderLevel
	static constexpr int QUALITY_COUNT = 4;
};
