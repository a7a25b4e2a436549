#pragma once
#include "game/perception/GroupManager.h"
#include "game/weapons/damage/Destruction.h"
#include <utility>

class fp_Bullet;

/// Something that explodes and hurts everybody around it. Projectiles have it as a second base class. It ensures that each
/// projectile explodes only once in each use, whether by its fuse, by a touch, or by another explosion that its own has caused
class AreaExplosion
{
public:
	static constexpr float cDamageAround = 200;								///< Factor on the projectile's damage

	/// Hurts all agents whose root object is within the radius. The damage depends on where the blast
	/// hits them. inBullet is the centre. The object that it hangs on is also hurt, once for each agent
	static void			DamageAgents(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, float inRadius, Destruction::DamageType inType);
	static void			DamageEnemy(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, const GroupManager::AiBrainInfoDist &inAgent,
		float inRadius, Destruction::DamageType inType);
	static void			ApplyDamageToSurrounding(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, SceneObject &inTarget,
		const Vec3 &inDirection, float inPower, Destruction::DamageType inType);
	static void			ApplyDamageToParent(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, Destruction::DamageType inType);
	static float		GetPower(float inDistance, float inRadius)			{ return Clamp01(1 - inDistance / inRadius); }
	/// Shows a copy of the effect that a projectile carries, at its present place. Does nothing for null
	static void			Show(const SceneObject *inEffect, const Quat &inRotation = { });

protected:
	void				Arm()												{ m_IsArmed = true; }		///< Call it at each launch
	bool				HasExploded() const									{ return !m_IsArmed; }
	/// Call it before anything else. Returns false when it has already exploded
	bool				BeginExplosion()									{ return std::exchange(m_IsArmed, false); }

private:
	bool				m_IsArmed = false;
};
