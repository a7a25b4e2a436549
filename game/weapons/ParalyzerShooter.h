#pragma once
#include "game/weapons/ActingShooter.h"
#include "game/weapons/ElectricArc.h"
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
	void				OnDestroyed() override;
	void				FireProjectile(bool inIsAiming) override;
	Task				Act() override;										///< Looks for somebody to hit

	static inline Ref<ParalyzerShooter> m_THIS;								///< The one in hand
	Ref<ElectricArc>	m_ElectricArc;										///< On the model, while it is charged
	Ref<SceneObject>	m_CanHitTarget;										///< A head or a chest
};
