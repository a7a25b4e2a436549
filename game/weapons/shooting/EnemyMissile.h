#pragma once
#include "engine/core/Task.h"
#include "engine/picture/Renderer.h"
#include "engine/sound/AudioSource.h"
#include "game/weapons/damage/Destruction.h"
#include "game/weapons/effects/ElectricEffect.h"

/// Base of what enemies shoot at the player. It flies by itself, and shows its end before it is gone
class EnemyMissile : public Component
{
public:
	FIELD(float, m_Damage, 10);
	FIELD(std::vector<Ref<SceneObject>>, m_HideAfterHit);

protected:
	Task				FindPlayer();										///< Waits until he is there
	bool				Fly(const Vec3 &inWay, uint32_t inLayers, RayHit &outHit);	///< Faces that way and goes there. False when something is in between
	void				DamageHit(const RayHit &inHit, const Vec3 &inDirection) const;
	void				End(SceneObject *inEffect, double inSeconds);		///< Shows the effect, if there is one, and is gone so much later

	Ref<SceneObject>	m_Player;											///< His chest
};

/// A glob in a high arc. Leaves blood on the floor, or on the player's screen
class SpitMissile : public EnemyMissile
{
public:
	FIELD(float, m_Speed, 5);												///< Metres a second: tells how long the arc lasts
	FIELD(std::vector<Ref<SceneObject>>, m_Explosions);						///< One of them is shown; switched off before

	Vec3				BallisticVel(const Vec3 &inTarget) const;			///< Which gets it there

private:
	void				OnFirstRun() override								{ StartTask(this, Move()); }
	Task				Move();
	void				HitTarget(const RayHit &inHit);
	void				DestroySelf(const Vec3 &inNormal);
};

/// Turns after him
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

	void				Stop();												///< Who made it is dead

private:
	void				OnFirstRun() override								{ StartTask(this, Strike()); }
	Task				Strike();
	void				CreateShot();
	void				HitTarget(const Vec3 &inDirection, float inDistance, const RayHit &inHit);
	Vec3				GetEndBehind(const Vec3 &inDirection) const;
	void				HitTarget(const RayHit &inHit);

	Ref<AudioSource>	m_Charge;
};
