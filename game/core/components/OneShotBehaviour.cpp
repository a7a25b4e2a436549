#include "game/core/components/OneShotBehaviour.h"
#include "engine/core/ComponentClass.h"

INTERFACE(OneShotBehaviour);
