#pragma once
#include "game/perception/GroupManager.h"
#include "game/weapons/damage/Destruction.h"
#include <utility>

class fp_Bullet;

/// What bursts and hurts everybody around it. Projectiles that do have it as a second base; it sees to it that each goes off once in each use,
/// whoever asks for it: its fuse, a touch, or another blast that its own has set off
class AreaExplosion
{
public:
	static constexpr float cDamageAround = 200;								///< Times the damage that a projectile has

	/// In reach are those whose roots are; how much one takes depends on where he is hit. inBullet is where it comes from: what it hangs on is hurt as well, once for each of them
	static void			DamageAgents(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, float inRadius, Destruction::DamageType inType);
	static void			DamageEnemy(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, const GroupManager::AiBrainInfoDist &inAgent, float inRadius, Destruction::DamageType inType);
	static void			ApplyDamageToSurrounding(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, SceneObject &inTarget, const Vec3 &inDirection, float inPower, Destruction::DamageType inType);
	static void			ApplyDamageToParent(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, Destruction::DamageType inType);
	static float		GetPower(float inDistance, float inRadius)			{ return Clamp01(1 - inDistance / inRadius); }
	static void			Show(const SceneObject *inEffect, const Quat &inRotation = { });	///< A copy of the effect that a projectile carries, where that is now. Nothing for none

protected:
	void				Arm()												{ m_IsArmed = true; }		///< At each launch
	bool				HasExploded() const									{ return !m_IsArmed; }
	bool				BeginExplosion()									{ return std::exchange(m_IsArmed, false); }	///< First of all. False when it has gone off already

private:
	bool				m_IsArmed = false;
};
