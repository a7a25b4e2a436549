// Not written yet: what has an empty body does nothing
#include "game/weapons/ParalyzerShooter.h"
#include "engine/core/World.h"

COMPONENT(ParalyzerShooter, .m_Priority = -4);

static const bool sIsAdded = AddFacility(EMoment::Restart, []() { ParalyzerShooter::m_AvailableIn.reset(); });

bool ParalyzerShooter::Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) { return ActingShooter::Fire(inOwner, outNeedReload); }
void ParalyzerShooter::SetAvailableIn(float) { }
void ParalyzerShooter::OnParalyzerBulletHit() { }
void ParalyzerShooter::OnCreated() { ActingShooter::OnCreated(); }
void ParalyzerShooter::OnEnabled() { ActingShooter::OnEnabled(); }
void ParalyzerShooter::OnDisabled() { ActingShooter::OnDisabled(); }
void ParalyzerShooter::OnDestroyed() { }
void ParalyzerShooter::FireProjectile(bool inIsAiming) { ActingShooter::FireProjectile(inIsAiming); }
Task ParalyzerShooter::Act() { co_return; }
