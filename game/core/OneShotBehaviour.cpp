#include "game/core/OneShotBehaviour.h"
#include "engine/core/ComponentClass.h"

INTERFACE(OneShotBehaviour);
