// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/weapons/ChainSawShooter.h"

COMPONENT(ChainSawShooter, .m_Priority = -4);

bool ChainSawShooter::Fire(fp_FPSPlayer &, bool &outNeedReload) { return outNeedReload = false; }
void ChainSawShooter::StopAnimations() { ActingShooter::StopAnimations(); }
void ChainSawShooter::OnUnwieldStarted() { ActingShooter::OnUnwieldStarted(); }
void ChainSawShooter::SetLastHitType(SoundHitType) { }
void ChainSawShooter::OnCreated() { ActingShooter::OnCreated(); }
void ChainSawShooter::OnEnabled() { ActingShooter::OnEnabled(); }
void ChainSawShooter::OnDisabled() { ActingShooter::OnDisabled(); }
Task ChainSawShooter::Act() { co_return; }
