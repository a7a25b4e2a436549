#include "game/enemies/special/SpitMissile.h"
#include "engine/core/Random.h"
#include "game/core/Physics.h"
#include "game/menus/hud/GUISpriteManager.h"
#include "game/weapons/effects/DecalManager.h"

COMPONENT(SpitMissile);

using Layers = Physics::Layers;
using LayerMask = Physics::LayerMask;

static constexpr double cLongestFlight = 10;								// Seconds
static constexpr uint32_t cStopsSpit = LayerMask::ShotsByEnemyHitBig | LayerMask::Surfaces;

Vec3 SpitMissile::GetStartVelocity(const Vec3 &inFrom, const Vec3 &inTarget) const
{
	const Vec3 way = inTarget - inFrom;
	const float time = way.GetLength() / m_Speed;
	return time > cNear? way / time - PhysicsWorld::sGravity * (time * 0.5f) : Vec3();
}

bool SpitMissile::IsArcFree(const Vec3 &inFrom, const Vec3 &inTarget) const
{
	// Seconds of flight that one ray covers. Such a ray is at most about 1 cm below the arc
	static constexpr float cStep = 0.1f;
	const float duration = GetDistance(inFrom, inTarget) / m_Speed;
	const Vec3 start = GetStartVelocity(inFrom, inTarget);
	const auto getPlace = [&](float inTime) { return inFrom + (start + PhysicsWorld::sGravity * (inTime * 0.5f)) * inTime; };
	RayHit hit;
	for (float time = 0; time < duration; time += cStep)
		if (PhysicsWorld::Line(getPlace(time), getPlace(std::min(time + cStep, duration)), cStopsSpit & ~uint32_t(LayerMask::Player), hit)) return false;
	return true;
}

Task SpitMissile::Move()
{
	co_await FindPlayer();
	Vec3 normal = cUp, speed = BallisticVel(m_Player->GetPosition());
	for (const double end = Clock::Now() + cLongestFlight; IsEnabled() && Clock::Now() < end; co_await NextFrame())
	{
		const Vec3 fall = PhysicsWorld::sGravity * Clock::Delta();
		if (RayHit hit; !Fly((speed + fall * 0.5f) * Clock::Delta(), cStopsSpit, hit))
		{
			HitTarget(hit);
			normal = hit.m_Normal;
			break;
		}
		speed += fall;
	}
	DestroySelf(normal);
}

void SpitMissile::HitTarget(const RayHit &inHit)
{
	if (!inHit.m_Collider) return;
	const SceneObject &object = inHit.m_Collider->GetObject();
	if (IsWall(inHit)) DecalManager::CreateDecal(DecalManager::DecalType::Blood, inHit, inHit.m_Normal, 3);
	if (object.GetLayer() != Layers::Player || object.Get<Destruction>() == nullptr) return;
	DamageHit(inHit, GetObject().GetForward());
	for (int i = 0; i < 2; ++i) GUISpriteManager::CreateBlood(BloodSprites::Type::BloodSplash, 1, 1);
}

void SpitMissile::DestroySelf(const Vec3 &inNormal)
{
	SceneObject *const effect = m_Explosions.empty()? nullptr : Random::Pick(m_Explosions).Get();
	if (effect != nullptr) effect->SetRotation(Quat::LookAt(inNormal));
	End(effect);
}
