// Not written yet: what has an empty body does nothing
#include "game/weapons/ElectricArc.h"

COMPONENT(ElectricArc);

void ElectricArc::OnFirstRun() { }
void ElectricArc::OnLate() { }
void ElectricArc::OnDestroyed() { }
