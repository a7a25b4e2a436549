// Not written yet: what has an empty body does nothing
#include "game/weapons/ParalyzerBullet.h"

COMPONENT(ParalyzerBullet);
COMPONENT(ElectricJumper);

ElectricEffectArea &ParalyzerBullet::CreateElectricEffect(const ElectricArc::RendererInfo &, const ElectricArc::ArcParameters &, const Clips &, SceneObject &ioTarget) { return ioTarget.Add<ElectricEffectArea>(); }
void ParalyzerBullet::CreateJumper(const ElectricArc::RendererInfo &, const ElectricArc::ArcParameters &, const Clips &, SceneObject &, float, int, float) { }
void ParalyzerBullet::HandleHit(const Vec3 &inDirection, const RayHit &inHit) { fp_Bullet::HandleHit(inDirection, inHit); }
void ElectricJumper::OnFirstRun() { }
