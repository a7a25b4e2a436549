#pragma once
#include "engine/light/LightStage.h"

/// Gives all renderers of the stage meshes that know their places in the light maps. What never changes is then drawn by a few joined ones, below "Joined" in each room;
/// its own renderers are switched off, but still answer whoever looks for walls. inLightMaps are places in the picture's table, one for each sheet
void					ShowLit(LightStage &ioStage, const std::vector<int> &inLightMaps);
