// Not written yet: what has an empty body does nothing
#include "game/weapons/SoftBody.h"

COMPONENT(SoftBody);

void SoftBody::OnFirstRun() { }
void SoftBody::OnFrame() { }
