#pragma once
#include "game/perception/GroupManager.h"
#include "game/player/rig/fp_Timer.h"
#include "game/weapons/shooting/ActingShooter.h"
#include "game/weapons/effects/ElectricArc.h"
#include <optional>

/// Always there, and needs no rounds: it recharges, twice as long after a hit. It finds the nearest enemy before him by itself
class ParalyzerShooter : public ActingShooter
{
public:
	int					Reload(int) override								{ return 0; }
	bool				Fire(fp_FPSPlayer &inOwner, bool &outNeedReload) override;
	void				SetAvailableIn(float inSeconds);					///< Begins to recharge
	static void			OnParalyzerBulletHit();
	static std::optional<TimedObject> AvailableIn()							{ return m_AvailableIn; }	///< When it has recharged; none before there is one

	static inline std::optional<TimedObject> m_AvailableIn;

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				OnDestroyed() override								{ m_AvailableIn.reset(); }
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;										///< Looks for somebody to hit

	float				GetRechargeTime() const;
	void				RefuseUncharged();
	void				PlayReadySound();
	void				ShowCharge(bool inIsCharged)						{ if (m_ElectricArc) m_ElectricArc->GetObject().SetActive(inIsCharged); }
	void				SetTarget(SceneObject *inTarget);
	SceneObject *		GetTarget() const;

	static constexpr float PARALYZER_RANGE = 3, IGNORE_TARGETS_FAR_THAN = 6;	///< Metres: whom it aims at, and whom it looks at
	static inline Ref<ParalyzerShooter> m_THIS;								///< The one in hand

	TimedObjectPlayer	m_ParalyzerRecharge;								///< It doesn't fire before
	TimedObjectPlayer	m_ParalyzerEmpty;									///< Nor clicks before
	fp_Timer			m_SetAvailableTimer, m_SoundTimer;
	Ref<ElectricArc>	m_ElectricArc;										///< On the model, while it is charged
	Ref<SceneObject>	m_CanHitTarget;										///< A head or a chest
	GroupManager::AgentsInRange m_Targets;
};
