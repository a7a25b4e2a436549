// Not written yet: what has an empty body does nothing
#pragma clang diagnostic ignored "-Wunused-private-field"
#include "game/player/PlayerIncomingDamage.h"
#include "engine/core/World.h"

COMPONENT(PlayerIncomingDamage);

float PlayerIncomingDamage::GetHP() const { return { }; }
float PlayerIncomingDamage::GetMaxHP() const { return { }; }
void PlayerIncomingDamage::SetHP(float) { }
void PlayerIncomingDamage::Revive() { }
void PlayerIncomingDamage::OnCreated() { }
bool PlayerIncomingDamage::OnDamageReceived(const Destruction::Damage &) { return { }; }
bool PlayerIncomingDamage::OnDestruction(Destruction &, float, Destruction::DamageType) { return { }; }
void PlayerIncomingDamage::UpdateHUD(float, float, Destruction::DamageType, const SceneObject &) { }
void PlayerIncomingDamage::Scream() { }
void PlayerIncomingDamage::KillEnemiesAround() { }
Task PlayerIncomingDamage::WakeUp() { co_return; }
