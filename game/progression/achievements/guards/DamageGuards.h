#pragma once
#include "game/progression/achievements/guards/AchievementGuardBase.h"
#include "game/weapons/damage/Destruction.h"

/// Watches what happens to the player's health
class AG_DamageGuard : public AchievementGuardCached
{
protected:
	void				OnFirstRun() override;
	virtual void		OnDamageReceived(const Destruction::Damage &inDamage) = 0;

	Ref<Destruction>	m_Destruction;
};

/// Fulfilled until the player is hurt
class AG_NoHit : public AG_DamageGuard
{
	void				OnFirstRun() override;
	void				OnDamageReceived(const Destruction::Damage &inDamage) override;
};

/// Fulfilled until a turret's bullet hits the player
class AG_TurretHit : public AG_DamageGuard
{
	void				OnFirstRun() override;
	void				OnDamageReceived(const Destruction::Damage &inDamage) override;
};

/// Watches for healing of any kind: stations, the auto-heal bonus, a revival
class AG_HealChamberGuard : public AG_DamageGuard
{
protected:
	void				OnFirstRun() override;
	virtual void		OnHealChamberHealed(float inHealthBefore) = 0;

private:
	void				OnDamageReceived(const Destruction::Damage &inDamage) final;

	float				m_LastHP = std::numeric_limits<float>::max();		///< Starts at the maximum, so that the first change doesn't count as healing
};

/// Fulfilled until the player heals
class AG_HealChamber_NoHeal : public AG_HealChamberGuard
{
	void				OnFirstRun() override;
	void				OnHealChamberHealed(float) override					{ SetIsFulfiled(false); }
};

/// Fulfilled once the player has healed when nearly dead
class AG_AW00_HealChamber : public AG_HealChamberGuard
{
	FIELD(float, m_RelDamage, 0.18625f);									///< Highest health that counts as nearly dead, as a fraction of full health

	void				OnHealChamberHealed(float inHealthBefore) override;
};
