#include "engine/core/World.h"
#include "engine/picture/Light.h"
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"
#include "game/core/Physics.h"
#include "game/enemies/GroupManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/fp_FPSCamera.h"
#include "game/player/fp_FPSPlayer.h"
#include "game/weapons/Destruction.h"

/// What breaks is heard and seen. A barrel takes along what is around it
class Burst : public Component
{
	FIELD(Res<AudioClip>, m_Sound);
	FIELD(Res<Template>, m_Effect);
	FIELD(float, m_EffectTime, 5);											///< Seconds
	FIELD(float, m_Damage);													///< Beside it; 0: it just breaks
	FIELD(float, m_Radius, 4.5f);
	FIELD(float, m_Force, 9000);

	void			OnCreated() override									{ GetObject().Need<Destruction>().OnDestructionEvent.Add(this, &Burst::OnDestruction); }

	bool OnDestruction(Destruction &, float, Destruction::DamageType)
	{
		const Vec3 middle = GetObject().GetPose() * Vec3{ 0, 0.4f, 0 };
		AudioSource::PlayAt(m_Sound, middle);
		if (m_Effect) Show(World::Copy(*m_Effect, middle));
		if (m_Damage <= 0) return true;
		Hurt(middle);
		Physics::CreateExplosion(middle, m_Radius, m_Force, Physics::LayerMask::AllDynamicObjects);
		ShakePlayer(middle);
		return true;
	}

	void ShakePlayer(const Vec3 &inMiddle)
	{
		const fp_FPSPlayer *const player = PlayerStatus::m_Player.Get();
		if (player == nullptr || !player->Camera || !player->Camera->IsLive()) return;
		const float part = GetPart(inMiddle, player->GetObject().GetPosition(), m_Radius * 3);
		player->Camera->DoBomb(Vec3{ 0.02f, -0.08f, 0.02f } * part, 0.1f * part, 0.3f * part, Vec2{ 0.01f, 0.01f } * part, 0.6f, 0.25f, 0.5f, { }, Vec3{ -0.3f, 0.1f, 0.5f } * part);
	}

	void Show(SceneObject &ioEffect)
	{
		for (Light *light : ioEffect.GetAllBelow<Light>()) FieldTo(*light, "m_Intensity", 0, 0.4f, { .m_Ease = EEase::OutQuad });
		World::Destroy(ioEffect, m_EffectTime);
	}

	static float	GetPart(const Vec3 &inMiddle, const Vec3 &inPlace, float inRadius)	{ return Clamp01(1 - GetDistance(inMiddle, inPlace) / inRadius); }

	/// Who is alive is hurt at his chest, and things by their bodies: each of them once
	void Hurt(const Vec3 &inMiddle)
	{
		std::vector<SceneObject *> victims;
		GroupManager::AgentsInRange agents;
		for (const auto &agent : GroupManager::GetAgentsInRange(inMiddle, m_Radius, agents)) if (SceneObject *const chest = agent.m_AiBrain->GetChestTransform()) victims.push_back(chest);
		std::vector<Collider *> things;
		PhysicsWorld::FindInSphere(inMiddle, m_Radius, cThings, things);
		for (const Collider *thing : things)
			if (const Destruction *const found = thing->GetObject().GetAbove<Destruction>()) if (std::ranges::find(victims, &found->GetObject()) == victims.end()) victims.push_back(&found->GetObject());

		const Destruction::HitInfo hit(&GetObject(), nullptr, inMiddle, { }, { });
		for (SceneObject *victim : victims) if (victim != &GetObject()) Destruction::DoDamage(*victim, m_Damage * GetPart(inMiddle, victim->GetPosition(), m_Radius), Destruction::DamageType::Explosion, &hit);
	}

	static constexpr uint32_t cThings = 1u << Physics::Layers::BigDynamic | 1u << Physics::Layers::MediumDynamic | 1u << Physics::Layers::SmallDynamic;
};
COMPONENT(Burst);
