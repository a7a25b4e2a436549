#pragma once
#include "engine/picture/Device.h"

/// A draw call for each shader program that the scene may still need, also for what is switched off: see Device::MakePrograms
std::vector<DrawCall>	FindShaderVariants();
