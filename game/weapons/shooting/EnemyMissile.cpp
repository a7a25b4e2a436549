#include "game/weapons/shooting/EnemyMissile.h"
#include "engine/core/World.h"
#include "game/core/Physics.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

// Length of the ray that looks for hits, as a multiple of the missile's movement in a frame
static constexpr float cLookAhead = 1.01f;

bool EnemyMissile::IsWall(const RayHit &inHit)
{
	return inHit.m_Collider && Physics::IsOn(Physics::LayerMask::AllStaticObjects, inHit.m_Collider->GetObject());
}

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
