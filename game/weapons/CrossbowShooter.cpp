// Not written yet: what has an empty body does nothing
#include "game/weapons/CrossbowShooter.h"

COMPONENT(CrossbowShooter, .m_Priority = -4);

Task CrossbowShooter::Act() { co_return; }
