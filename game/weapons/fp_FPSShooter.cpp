// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/fp_FPSShooter.h"
#include "engine/core/World.h"

COMPONENT(fp_FPSShooter, .m_Priority = -4);

bool fp_FPSShooter::Fire(fp_FPSPlayer &, bool &) { return { }; }
void fp_FPSShooter::StopFireing() { }
int fp_FPSShooter::Reload(int) { return { }; }
void fp_FPSShooter::StopAnimations() { }
void fp_FPSShooter::Refresh() { }
void fp_FPSShooter::SetNextAllowedFireTime(double) { }
void fp_FPSShooter::SetAmmoCount(int) { }
void fp_FPSShooter::CreatePools() { }
void fp_FPSShooter::GetAnimations() { }
void fp_FPSShooter::SetupAudioSources() { }
SceneObject &fp_FPSShooter::CreateBulletHolder() { return World::Create("BulletHolder"); }
void fp_FPSShooter::OnCreated() { }
void fp_FPSShooter::OnEnabled() { }
void fp_FPSShooter::OnFirstRun() { }
void fp_FPSShooter::OnDisabled() { }
void fp_FPSShooter::NotifyHearManager(fp_FPSPlayer &) { }
void fp_FPSShooter::FireProjectile(bool) { }
bool fp_FPSShooter::PerformFire(fp_FPSPlayer &, bool &, bool) { return { }; }
void fp_FPSShooter::DryFire() { }
void fp_FPSShooter::PlaySoundFire() { }
void fp_FPSShooter::StopSoundFire() { }
bool fp_FPSShooter::SoundLoopRestarted() { return { }; }
void fp_FPSShooter::EjectShell() { }
Task fp_FPSShooter::FireLoop(Ref<fp_FPSPlayer>) { co_return; }
Task fp_FPSShooter::FireProjectileLater(float, bool) { co_return; }
Task fp_FPSShooter::UpdateImprecision() { co_return; }
Task fp_FPSShooter::ReloadWithoutAnimation(int) { co_return; }
Task fp_FPSShooter::ReloadStandard(int) { co_return; }
Task fp_FPSShooter::ReloadComplex() { co_return; }
void fp_FPSShooter::FinishReloading() { }
int fp_FPSShooter::TakeRounds(int) { return { }; }
