#pragma once
#include "engine/core/Component.h"

/// An effect on the whole picture. The LODManager enables it at the highest level of graphics only
class PostProcessBase : public Component { };
