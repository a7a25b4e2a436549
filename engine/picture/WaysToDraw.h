#pragma once
#include "engine/picture/Device.h"

/// A draw call for each way in which a material is drawn by anything that the scene may yet show: see Device::MakePrograms
std::vector<DrawCall>	FindWaysToDraw();
