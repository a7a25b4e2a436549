#include "game/weapons/shooting/EnemyMissile.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "game/core/Physics.h"
#include "game/menus/hud/GUISpriteManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSController.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/weapons/effects/DecalManager.h"

COMPONENT(SpitMissile);
COMPONENT(HomingMissile);
COMPONENT(RuzudoMissileBig);

using Layers = Physics::Layers;
using LayerMask = Physics::LayerMask;

static constexpr float cLookAhead = 1.01f;									// Factor on the distance of a frame
static constexpr double cEndTime = 5;										// Seconds that effects last
static constexpr double cLongestSpit = 10, cLongestHoming = 5;				// Seconds of flight
static constexpr float cReachBehind = 1.2f;									// Multiple of the distance to the target
static constexpr float cPushUp = 0.2f, cPushForce = 0.2f;					// On the player who is hit

static bool IsWall(const RayHit &inHit) { return inHit.m_Collider && Physics::IsOn(LayerMask::AllStaticObjects, inHit.m_Collider->GetObject()); }

Task EnemyMissile::FindPlayer()
{
	for (; ; co_await NextFrame())
	{
		if (const fp_FPSPlayer *const player = PlayerStatus::m_Player.Get()) m_Player = player->GetChestTransform();
		if (m_Player) co_return;
	}
}

bool EnemyMissile::Fly(const Vec3 &inWay, uint32_t inLayers, RayHit &outHit)
{
	SceneObject &object = GetObject();
	if (PhysicsWorld::Ray(object.GetPosition(), inWay.GetNormalized(), inWay.GetLength() * cLookAhead, inLayers, outHit)) return false;
	if (!IsNear(inWay, { })) object.SetRotation(Quat::LookAt(inWay));
	object.SetPosition(object.GetPosition() + inWay);
	return true;
}

void EnemyMissile::DamageHit(const RayHit &inHit, const Vec3 &inDirection) const
{
	if (!inHit.m_Collider) return;
	const Destruction::HitInfo info(&GetObject(), inDirection, inHit);
	Destruction::DoDamage(inHit.m_Collider->GetObject(), m_Damage, Destruction::DamageType::Explosion, &info);
}

void EnemyMissile::End(SceneObject *inEffect, double inSeconds)
{
	if (inEffect != nullptr) inEffect->SetActive(true);
	for (const Ref<SceneObject> &object : m_HideAfterHit)
		if (object) object->SetActive(false);
	World::Destroy(GetObject(), inSeconds);
}

// ---- Spit

static constexpr uint32_t cStopsSpit = LayerMask::ShotsByEnemyHitBig;

Vec3 SpitMissile::GetStartVelocity(const Vec3 &inFrom, const Vec3 &inTarget) const
{
	const Vec3 way = inTarget - inFrom;
	const float time = way.GetLength() / m_Speed;
	return time > cNear? way / time - PhysicsWorld::sGravity * (time * 0.5f) : Vec3();
}

bool SpitMissile::IsArcFree(const Vec3 &inFrom, const Vec3 &inTarget) const
{
	static constexpr float cStep = 0.1f;									// Seconds of flight. The arc is 1 cm higher than its chords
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
	for (const double end = Clock::Now() + cLongestSpit; IsEnabled() && Clock::Now() < end; co_await NextFrame())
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
	End(effect, cEndTime);
}

// ---- Homing

Task HomingMissile::Move()
{
	co_await FindPlayer();
	for (const double end = Clock::Now() + cLongestHoming; IsEnabled() && Clock::Now() < end; co_await NextFrame())
		if (RayHit hit; !Fly(Turn() * (m_Speed * Clock::Delta()), LayerMask::AllStaticObjects | LayerMask::Player, hit))
		{
			DamageHit(hit, GetObject().GetForward());
			break;
		}
	End(m_Explosion.Get(), cEndTime);
}

/// Turns the missile towards the player. It turns twice as fast when he is already in front of it
Vec3 HomingMissile::Turn() const
{
	const SceneObject &object = GetObject();
	if (!m_Player) return object.GetForward();
	const Vec3 target = (m_Player->GetPosition() - object.GetPosition()).GetNormalized();
	const float ahead = Clamp01(target.Dot(object.GetForward()));
	return Slerp(object.GetRotation(), Quat::FromTo(object.GetForward(), target) * object.GetRotation(), Clock::Delta() * (ahead + 1) * m_TurnSpeed) * cForward;
}

// ---- The boss's missile

Task RuzudoMissileBig::Strike()
{
	m_Charge = AudioSource::PlayAt(m_LoopSound, GetObject().GetPosition());
	co_await Seconds(m_ChargeTime);
	CreateShot();
	co_await Seconds(1);
	if (m_ElectricEffectTarget) m_ElectricEffectTarget->SetEnabled(false);
	End(nullptr, 4);
}

void RuzudoMissileBig::CreateShot()
{
	AudioSource::PlayAt(m_HitSound, m_TargetPos);
	const Vec3 start = GetObject().GetPosition(), way = (m_Target? m_Target->GetPosition() : m_TargetPos) - start;
	if (m_ElectricEffectTarget) m_ElectricEffectTarget->m_TargetPosition = m_TargetPos;
	RayHit hit;
	if (PhysicsWorld::Ray(start, way.GetNormalized(), way.GetLength() * cReachBehind, LayerMask::AllStaticObjects | LayerMask::Player, hit))
		HitTarget(way.GetNormalized(), way.GetLength(), hit);
	if (m_ElectricEffectTarget) m_ElectricEffectTarget->SetEnabled(true);
	if (m_ElectricEffectArea) m_ElectricEffectArea->SetEnabled(false);
}

/// Extends the arc to what the target hides behind
void RuzudoMissileBig::HitTarget(const Vec3 &inDirection, float inDistance, const RayHit &inHit)
{
	if (m_ElectricEffectTarget)
	{
		const bool isPlayer = inHit.m_Collider && inHit.m_Collider->GetObject().GetLayer() == Layers::Player;
		if (isPlayer) m_ElectricEffectTarget->m_Target = m_Target;
		else m_ElectricEffectTarget->m_TargetPosition = inDistance > inHit.m_Distance? GetEndBehind(inDirection) : inHit.m_Point;
	}
	HitTarget(inHit);
}

Vec3 RuzudoMissileBig::GetEndBehind(const Vec3 &inDirection) const
{
	RayHit hit;
	return PhysicsWorld::Ray(m_TargetPos, inDirection, 2, LayerMask::AllStaticObjects, hit)? hit.m_Point : m_TargetPos + inDirection * 2;
}

void RuzudoMissileBig::HitTarget(const RayHit &inHit)
{
	DamageHit(inHit, -inHit.m_Normal);
	if (IsWall(inHit)) DecalManager::CreateDecal(DecalManager::DecalType::Other, inHit, inHit.m_Normal, 1);
	const fp_FPSPlayer *const player = PlayerStatus::m_Player.Get();
	if (player != nullptr && player->Controller && inHit.m_Collider && &inHit.m_Collider->GetObject() == &player->GetObject())
		player->Controller->AddForce(Vec3{ -inHit.m_Normal.x, cPushUp, -inHit.m_Normal.z } * cPushForce);
}

void RuzudoMissileBig::Stop()
{
	StopTasks(this);
	if (m_Charge) m_Charge->Stop();
	if (m_ElectricEffectArea) m_ElectricEffectArea->SetEnabled(false);
	if (m_ElectricEffectTarget) m_ElectricEffectTarget->SetEnabled(false);
	World::Destroy(GetObject(), 2);
}
