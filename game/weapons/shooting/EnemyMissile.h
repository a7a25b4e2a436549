#pragma once
#include "engine/core/Task.h"
#include "engine/picture/Renderer.h"
#include "engine/sound/AudioSource.h"
#include "game/weapons/damage/Destruction.h"
#include "game/weapons/effects/ElectricEffect.h"

/// Base of missiles that enemies shoot at the player. It moves by itself, and shows an effect at its end
class EnemyMissile : public Component
{
public:
	FIELD(float, m_Damage, 10);
	FIELD(std::vector<Ref<SceneObject>>, m_HideAfterHit);

protected:
	Task				FindPlayer();										///< Waits until the player exists
	/// Turns in this direction and moves. Returns false when something is in the way
	bool				Fly(const Vec3 &inWay, uint32_t inLayers, RayHit &outHit);
	void				DamageHit(const RayHit &inHit, const Vec3 &inDirection) const;
	void				End(SceneObject *inEffect, double inSeconds);		///< Shows an effect, if there is one, and is destroyed after inSeconds

	Ref<SceneObject>	m_Player;											///< The player's chest
};

/// A drop that flies in a high arc. It leaves blood on the floor, or on the player's screen
class SpitMissile : public EnemyMissile
{
public:
	FIELD(float, m_Speed, 5);												///< Metres a second, from which the duration of the flight follows
	FIELD(std::vector<Ref<SceneObject>>, m_Explosions);						///< One of them is shown. They are switched off until then

	Vec3				BallisticVel(const Vec3 &inTarget) const			{ return GetStartVelocity(GetObject().GetPosition(), inTarget); }
	Vec3				GetStartVelocity(const Vec3 &inFrom, const Vec3 &inTarget) const;	///< The one that leads to the target
	bool				IsArcFree(const Vec3 &inFrom, const Vec3 &inTarget) const;	///< Whether nothing but the player stops such a flight

private:
	void				OnFirstRun() override								{ StartTask(this, Move()); }
	Task				Move();
	void				HitTarget(const RayHit &inHit);
	void				DestroySelf(const Vec3 &inNormal);
};

/// A missile that follows the player
class HomingMissile : public EnemyMissile
{
public:
	FIELD(float, m_Speed, 10);
	FIELD(float, m_TurnSpeed, 1.5707964f);
	FIELD(Ref<SceneObject>, m_Explosion);

private:
	void				OnFirstRun() override								{ StartTask(this, Move()); }
	Task				Move();
	Vec3				Turn() const;
};

/// The boss's missile: it shows arcs for some seconds, then strikes where its target is
class RuzudoMissileBig : public EnemyMissile
{
public:
						RuzudoMissileBig()									{ m_Damage = 100; }

	FIELD(float, m_ChargeTime, 5);
	FIELD(Ref<ElectricEffectArea>, m_ElectricEffectArea);
	FIELD(Ref<ElectricEffectTarget>, m_ElectricEffectTarget);
	FIELD(Res<AudioClip>, m_LoopSound);
	FIELD(Res<AudioClip>, m_HitSound);

	Ref<SceneObject>	m_Target;											///< The chest of its target. The code that makes the missile sets both
	Vec3				m_TargetPos;										///< The target's last position

	void				Stop();												///< Called when the boss is dead

private:
	void				OnFirstRun() override								{ StartTask(this, Strike()); }
	Task				Strike();
	void				CreateShot();
	void				HitTarget(const Vec3 &inDirection, float inDistance, const RayHit &inHit);
	Vec3				GetEndBehind(const Vec3 &inDirection) const;
	void				HitTarget(const RayHit &inHit);

	Ref<AudioSource>	m_Charge;
};
