#include "game/player/controls/StickLook.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/picture/Camera.h"
#include "game/core/Physics.h"

static constexpr float cRim = 0.95f;

Vec2 StickLook::GetSpeed(const Vec2 &inPush) const
{
	const float length = inPush.GetLength();
	if (length == 0) return { };
	const Vec2 way = inPush * (1 / length);
	return way * Vec2{ 1, m_Upright } * (m_Speed * std::pow(std::min(length, 1.0f), m_Curve));
}

static bool IsEnemyInSight()
{
	static constexpr float cRange = 25;
	static constexpr uint32_t cTargets = Physics::LayerMask::ShotsByPlayerHitWalls | Physics::LayerMask::Surfaces | Physics::LayerMask::Enemy;
	const Camera *const eyes = Camera::GetMain();
	RayHit hit;
	return eyes != nullptr && PhysicsWorld::Ray(eyes->GetObject().GetPosition(), eyes->GetObject().GetForward(), cRange, cTargets, hit)
		&& Physics::IsOn(Physics::LayerMask::Enemy, hit.m_Collider->GetObject());
}

Vec2 StickLook::Turn(const Vec2 &inPush, float inSeconds)
{
	m_AtRim = inPush.GetLength() >= cRim? m_AtRim + inSeconds : 0;
	if (inPush == Vec2()) return { };
	const float boost = Lerp(1.0f, m_Boost, Clamp01(m_AtRim / m_BoostTime));
	return GetSpeed(inPush) * (inSeconds * (IsEnemyInSight()? m_OnEnemy : boost));
}
