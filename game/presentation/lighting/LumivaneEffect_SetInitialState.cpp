#include "game/presentation/lighting/LumivaneEffect_SetInitialState.h"

COMPONENT(LumivaneEffect_SetInitialState_Switcher);
COMPONENT(LumivaneEffect_SetInitialState_Blending);
