#include "game/weapons/damage/AreaExplosion.h"
#include "engine/core/World.h"
#include "game/player/DamageManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSController.h"
#include "game/player/rig/fp_FPSPlayer.h"

using DamageType = Destruction::DamageType;

static constexpr float cDamageOfParent = 100;								// Factor on inDamage for the object in which the projectile sticks
static constexpr float cPartForPlayer = 0.1f, cPushPerDamage = 0.1f;
static constexpr int32_t cLastGroupOfPlayer = 99;							// Agents on the player's side with a higher group number are hurt like enemies
static constexpr double cEffectTime = 5;

void AreaExplosion::DamageAround(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, float inRadius, DamageType inType, uint32_t inThings)
{
	DamageAgents(inDamage, inOwner, inBullet, inRadius, inType);
	DamageThings(inDamage, inOwner, inBullet, inRadius, inType, inThings);
}

// ---- Things

static Vec3 GetNearestPoint(const Bounds &inBounds, const Vec3 &inTo)
{
	const auto &[from, to] = inBounds;
	return { std::clamp(inTo.x, from.x, to.x), std::clamp(inTo.y, from.y, to.y), std::clamp(inTo.z, from.z, to.z) };
}

void AreaExplosion::DamageThings(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, float inRadius, DamageType inType, uint32_t inThings)
{
	const Vec3 centre = inBullet.GetPosition();
	std::vector<Collider *> found;
	PhysicsWorld::FindInSphere(centre, inRadius, inThings, found);
	std::vector<std::pair<SceneObject *, float>> things;					// Each thing with the distance from the blast to its nearest point
	for (const Collider *collider : found)
	{
		const Destruction *const destruction = collider->GetObject().GetAbove<Destruction>();
		if (destruction == nullptr || &destruction->GetObject() == &inBullet) continue;
		SceneObject *const thing = &destruction->GetObject();
		const float distance = GetDistance(centre, GetNearestPoint(collider->GetBounds(), centre));
		const auto known = std::ranges::find(things, thing, &std::pair<SceneObject *, float>::first);
		if (known == things.end()) things.emplace_back(thing, distance);
		else known->second = std::min(known->second, distance);
	}
	const float damage = inDamage * DamageManager::GetBlastMultiplier();
	for (const auto &[thing, distance] : things)
		ApplyDamageToSurrounding(damage, inOwner, inBullet, *thing, (thing->GetPosition() - centre).GetNormalized(), GetPower(distance, inRadius), inType);
}

// ---- Agents

void AreaExplosion::DamageAgents(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, float inRadius, DamageType inType)
{
	GroupManager::AgentsInRange agents;
	for (const GroupManager::AiBrainInfoDist &agent : GroupManager::GetAgentsInRange(inBullet.GetPosition(), inRadius, agents))
		DamageEnemy(inDamage, inOwner, inBullet, agent, inRadius, inType);
}

void AreaExplosion::DamageEnemy(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, const GroupManager::AiBrainInfoDist &inAgent, float inRadius,
	DamageType inType)
{
	if (!inAgent.m_AiBrain || inOwner == nullptr) return;
	const bool isSpared = inAgent.m_Side == GroupManager::Side::Player && inAgent.m_Group <= cLastGroupOfPlayer;
	SceneObject *const target = isSpared? inAgent.m_AiBrain->GetRootTransform() : inAgent.m_AiBrain->GetChestTransform();
	if (target == nullptr) return;

	const float damage = inDamage * (isSpared? cPartForPlayer : DamageManager::GetBlastMultiplier());
	const Vec3 way = target->GetPosition() - inBullet.GetPosition(), direction = way.GetNormalized();
	const fp_FPSPlayer *const player = PlayerStatus::m_Player.Get();
	if (isSpared && inType == DamageType::Explosion && player != nullptr && player->Controller)
		player->Controller->AddForce(direction * (damage * cPushPerDamage));
	ApplyDamageToSurrounding(damage, inOwner, inBullet, *target, direction, GetPower(way.GetLength(), inRadius), inType);
	if (inBullet.GetParent() != nullptr) ApplyDamageToParent(damage, inOwner, inBullet, inType);
}

void AreaExplosion::ApplyDamageToSurrounding(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, SceneObject &inTarget, const Vec3 &inDirection,
	float inPower, DamageType inType)
{
	const Destruction::HitInfo hit(inOwner, &inTarget, inBullet.GetPosition(), inDirection, -inDirection);
	Destruction::DoDamage(inTarget, inDamage * cDamageAround * inPower, inType, &hit);
}

void AreaExplosion::ApplyDamageToParent(float inDamage, SceneObject *inOwner, const SceneObject &inBullet, DamageType inType)
{
	SceneObject &parent = *inBullet.GetParent();
	const Destruction::HitInfo hit(inOwner, &parent, inBullet.GetPosition(), inBullet.GetForward(), -inBullet.GetForward());
	Destruction::DoDamage(parent, inDamage * cDamageOfParent, inType, &hit);
}

// ---- The visible effect

void AreaExplosion::Show(const SceneObject *inEffect, const Quat &inRotation)
{
	if (inEffect == nullptr) return;
	SceneObject &effect = World::Copy(*inEffect, inEffect->GetPosition(), inRotation);
	effect.SetActive(true);
	World::Destroy(effect, cEffectTime);
}
