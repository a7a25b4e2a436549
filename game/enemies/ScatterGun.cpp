#include "game/enemies/ScatterGun.h"
#include "engine/core/Random.h"
#include "game/perception/IBrain.h"
#include "game/presentation/audio/RoomEcho.h"
#include "game/weapons/shooting/fp_Bullet.h"
#include "game/weapons/shooting/fp_FPSShooter.h"

static constexpr double cLongestFlight = 3;									// Seconds for which bullets may fly on after Unload

void ScatterGun::Load(const Pool &inMedium, const Pool &inBig)
{
	m_Holder = &World::Create("ScatterGun", &fp_FPSShooter::CreateBulletHolder());
	if (inMedium.m_Bullet) m_BulletPoolMedium = ObjectPool::CreatePool(inMedium.m_Size, *m_Holder, inMedium.m_Bullet);
	if (inBig.m_Bullet) m_BulletPoolBig = ObjectPool::CreatePool(inBig.m_Size, *m_Holder, inBig.m_Bullet);
}

void ScatterGun::Unload()
{
	if (m_Holder) World::Destroy(*m_Holder, cLongestFlight);
}

bool ScatterGun::TakeShot(float inShotsPerSecond)
{
	const double late = m_Trigger.GetLate(Clock::Now() - m_NextShot);
	if (late < 0) return false;
	m_NextShot = Clock::Now() - late + 1 / inShotsPerSecond;
	return true;
}

void ScatterGun::Fire(IBrain &inOwner, const Vec3 &inPosition, const Quat &inRotation, float inSpreadDegrees, float inBigProbability)
{
	ObjectPool *const pool = (Random::Float() < inBigProbability? m_BulletPoolBig : m_BulletPoolMedium).get();
	if (pool == nullptr) return;

	const Quat roll = Quat::FromAxis(cForward, float(Random::Range(0, 360)));
	const Quat scatter = Quat::FromAxis(cUp, Random::Range(-inSpreadDegrees, inSpreadDegrees));
	PooledBehavior *const instance = pool->Acquire(inPosition, inRotation * roll * scatter, false);
	if (instance == nullptr) return;

	// These values are set before the activation, which already casts the bullet's first ray
	if (fp_Bullet *const bullet = As<fp_Bullet>(instance))
	{
		bullet->AimedBulled = true;
		bullet->Owner = inOwner.GetRootTransform();
		bullet->OwnerBrain = &inOwner;
	}
	instance->Activate();
	RoomEcho::Answer(inPosition);
}
