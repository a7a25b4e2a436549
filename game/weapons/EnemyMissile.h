#pragma once
#include "engine/core/Task.h"
#include "engine/picture/Renderer.h"
#include "engine/sound/AudioSource.h"
#include "game/weapons/Destruction.h"
#include "game/weapons/ElectricEffect.h"

/// Base of what enemies shoot at the player. It finds him by itself, and shows its end before it is gone
class EnemyMissile : public Component
{
public:
	FIELD(float, m_Damage, 10);
	FIELD(std::vector<Ref<SceneObject>>, m_HideAfterHit);

protected:
	Task				FindPlayer();										///< Waits until he is there
	void				DamageHit(const RayHit &inHit);
	void				End(SceneObject *inEffect, double inSeconds);		///< Switches the effect on, if there is one

	Ref<SceneObject>	m_Player;											///< His chest
};

/// A glob in a high arc
class SpitMissile : public EnemyMissile
{
public:
	FIELD(float, m_Speed, 5);												///< Metres a second: tells how long the arc lasts
	FIELD(Ref<Renderer>, m_Projectile);
	FIELD(std::vector<Ref<SceneObject>>, m_Explosions);						///< One of them is shown; switched off before

	Vec3				BallisticVel(const Vec3 &inTarget) const;

private:
	void				OnFirstRun() override;
};

/// Turns after him
class HomingMissile : public EnemyMissile
{
public:
	FIELD(float, m_Speed, 10);
	FIELD(float, m_TurnSpeed, 1.5707964f);
	FIELD(Ref<SceneObject>, m_Explosion);

private:
	void				OnFirstRun() override;
};

/// The boss's charge: it crackles for some seconds, then strikes where its target is
class RuzudoMissileBig : public EnemyMissile
{
public:
						RuzudoMissileBig()									{ m_Damage = 100; }

	FIELD(float, m_ChargeTime, 5);
	FIELD(Ref<ElectricEffectArea>, m_ElectricEffectArea);
	FIELD(Ref<ElectricEffectTarget>, m_ElectricEffectTarget);
	FIELD(Res<AudioClip>, m_LoopSound);
	FIELD(Res<AudioClip>, m_HitSound);

	Ref<SceneObject>	m_Target;											///< A chest. Who makes the missile sets both
	Vec3				m_TargetPos;										///< Where that was last

	void				Stop();

private:
	void				OnFirstRun() override;
};
