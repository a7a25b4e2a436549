// Not written yet: what has an empty body does nothing
#include "game/weapons/ElectricEffect.h"

COMPONENT(ElectricEffectArea);
COMPONENT(ElectricEffectTarget);

ElectricArc &ElectricEffect::AddArc(const ElectricArc::TargetInfo &, float) { return GetObject().Add<ElectricArc>(); }
void ElectricEffectArea::OnFirstRun() { }
void ElectricEffectTarget::OnFirstRun() { }
