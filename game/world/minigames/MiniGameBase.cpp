#include "game/world/minigames/MiniGameBase.h"
#include "engine/core/ComponentClass.h"

INTERFACE(MiniGameBase);
