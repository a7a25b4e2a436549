#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "game/enemies/boss/BehaviorAttackBase.h"

static constexpr int cLeastSpread = 15, cMostSpread = 30;					// Degrees between the boss's direction and that of a missile

/// A volley of missiles, thrown to both sides. When the player hides, the missiles are thrown at twice the angle, so that they fly round the cover
class BehaviorAttackSmall : public BehaviorAttackBase
{
public:
	FIELD(Res<Template>, m_Projectile);
	FIELD(int, m_ProjectileCount, 5);
	FIELD(std::string, m_AttackAnimationIn, "sp_Atack_Fast");
	FIELD(std::string, m_AttackAnimationOut, "sp_Atack_Fast");

	int					GetPriority() const override						{ return 700; }
	bool				WantToRun() override								{ return BehaviorAttackBase::WantToRun() || m_TargetIsCamping; }

private:
	Task				StartAttack() override;
	void				FireProjectile() const;
};
COMPONENT(BehaviorAttackSmall);

static constexpr double cThrowInterval = 0.5;
static constexpr float cThrowHeight = 1.6f, cThrowPitch = -20;

Task BehaviorAttackSmall::StartAttack()
{
	PlayClip(m_AttackAnimationIn, EWrapMode::Loop);
	co_await Seconds(cWindUp);
	for (int i = 0; i < m_ProjectileCount && IsAlive(); ++i)
	{
		FireProjectile();
		co_await Seconds(cThrowInterval);
	}
	if (IsAlive()) co_await PlayOut(m_AttackAnimationOut);
}

void BehaviorAttackSmall::FireProjectile() const
{
	if (!m_Projectile) return;
	const SceneObject &boss = GetObject();
	const float side = Random::Float() < 0.5f? -1 : 1;
	const float spread = float(Random::Range(cLeastSpread, cMostSpread) * (m_TargetIsCamping? 2 : 1));
	const Quat rotation = Quat::FromEuler({ cThrowPitch, boss.GetRotation().GetEuler().y + side * spread, 0 });
	World::Copy(*m_Projectile, boss.GetPosition() + boss.GetForward() + cUp * cThrowHeight, rotation);
}
