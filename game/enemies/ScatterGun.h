#pragma once
#include "game/core/pools/ObjectPool.h"
#include "game/weapons/shooting/HeldTrigger.h"

class IBrain;

/// The bullets of an enemy's machine gun: two pools, of which each shot takes one by chance
class ScatterGun
{
public:
	struct Pool
	{
		Res<Template>	m_Bullet;											///< Null leaves its shots out
		int				m_Size;
	};

	void				Load(const Pool &inMedium, const Pool &inBig);
	void				Unload();											///< Call it in the owner's OnDestroyed. Bullets in the air fly on
	/// Returns true for each shot that is due. Call it until it returns false, in each frame in which the gun is to fire
	bool				TakeShot(float inShotsPerSecond);
	void				Fire(IBrain &inOwner, const Vec3 &inPosition, const Quat &inRotation, float inSpreadDegrees, float inBigProbability);

private:
	Ref<SceneObject>	m_Holder;
	HeldTrigger			m_Trigger;
	double				m_NextShot = 0;
	std::unique_ptr<ObjectPool> m_BulletPoolMedium, m_BulletPoolBig;
};
