#include "game/progression/achievements/guards/DamageGuards.h"
#include "game/core/Checking.h"
#include "game/enemies/turrets/TurretTargeting.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

COMPONENT(AG_NoHit);
COMPONENT(AG_TurretHit);
COMPONENT(AG_HealChamber_NoHeal);
COMPONENT(AG_AW00_HealChamber);

void AG_DamageGuard::OnFirstRun()
{
	if (PlayerStatus::m_Player) m_Destruction = PlayerStatus::m_Player->GetObject().Get<Destruction>();
	Checking::NullCheck(m_Destruction, "Destruction", this);
	m_Destruction->OnDamageReceivedEvent.Add(this, [this](const Destruction::Damage &inDamage)
	{
		OnDamageReceived(inDamage);
		return true;
	});
}

// ---- Hits

void AG_NoHit::OnFirstRun()
{
	AG_DamageGuard::OnFirstRun();
	SetIsFulfiled(true);
}

void AG_NoHit::OnDamageReceived(const Destruction::Damage &inDamage)
{
	if (inDamage.m_Damage > 0) SetIsFulfiled(false);
}

void AG_TurretHit::OnFirstRun()
{
	AG_DamageGuard::OnFirstRun();
	SetIsFulfiled(true);
}

void AG_TurretHit::OnDamageReceived(const Destruction::Damage &inDamage)
{
	if (inDamage.m_Damage == 0 || inDamage.m_Type != Destruction::DamageType::Shot || inDamage.m_Source == nullptr) return;
	const SceneObject *const shooter = inDamage.m_Source->m_Source.Get();
	if (shooter != nullptr && shooter->GetAbove<TurretTargeting>() != nullptr) SetIsFulfiled(false);
}

// ---- Healing

void AG_HealChamberGuard::OnFirstRun()
{
	AG_DamageGuard::OnFirstRun();

	// OnDamageReceived gets the health before a hit, so the health after the hit is read here
	m_Destruction->OnHPSPChangedEvent.Add(this, [this](Destruction &, float, float inHP) { m_LastHP = std::min(m_LastHP, inHP); });
}

/// Notices healing, which is reported as scripted damage of 0 with the new health
void AG_HealChamberGuard::OnDamageReceived(const Destruction::Damage &inDamage)
{
	const float before = std::exchange(m_LastHP, inDamage.m_ActualHP);
	const bool wasSet = inDamage.m_Damage <= 0 && inDamage.m_Type == Destruction::DamageType::Script;
	if (wasSet && inDamage.m_ActualHP > before) OnHealChamberHealed(before);
}

void AG_HealChamber_NoHeal::OnFirstRun()
{
	AG_HealChamberGuard::OnFirstRun();
	SetIsFulfiled(true);
}

void AG_AW00_HealChamber::OnHealChamberHealed(float inHealthBefore)
{
	if (inHealthBefore <= m_RelDamage * m_Destruction->MaxHP()) SetIsFulfiled(true);
}
