#include "game/presentation/lighting/LumivaneEffect_Base.h"
#include "game/core/Checking.h"

INTERFACE(LumivaneEffect_Base);

void LumivaneEffect_Base::OnCreated() { Checking::NullCheck(m_LightMapRegion, "Region", this); }
