#include "engine/core/World.h"
#include "engine/sound/AudioSource.h"
#include "game/core/Physics.h"
#include "game/weapons/damage/AreaExplosion.h"
#include "game/world/devices/Wreckage.h"

/// The sound and effect of something that breaks. A barrel also damages what is around it
class Burst : public Component
{
	FIELD(Res<AudioClip>, m_Sound);
	FIELD(Res<Template>, m_Effect);
	FIELD(float, m_EffectTime, 5);											///< Seconds
	FIELD(float, m_Damage);													///< Damage at its centre; 0: no damage
	FIELD(float, m_Radius, 4.5f);
	FIELD(float, m_Force, 9000);

	void			OnCreated() override	{ GetObject().Need<Destruction>().OnDestructionEvent.Add(this, &Burst::OnDestruction); }

	bool OnDestruction(Destruction &, float, Destruction::DamageType)
	{
		const Vec3 middle = GetObject().GetPose() * Vec3{ 0, 0.4f, 0 };
		AudioSource::PlayAt(m_Sound, middle);
		if (m_Effect) World::Destroy(World::Copy(*m_Effect, middle), m_EffectTime);
		for (Wreckage *piece : GetObject().GetAllBelow<Wreckage>()) piece->Release();
		if (m_Damage <= 0) return true;
		AreaExplosion::DamageAgents(m_Damage / AreaExplosion::cDamageAround, &GetObject(), GetObject(), m_Radius, Destruction::DamageType::Explosion);
		HurtThings(middle);
		Physics::CreateExplosion(middle, m_Radius, m_Force, Physics::LayerMask::AllDynamicObjects);
		return true;
	}

	/// Damages each thing once, however many colliders it has
	void HurtThings(const Vec3 &inMiddle)
	{
		std::vector<Collider *> found;
		PhysicsWorld::FindInSphere(inMiddle, m_Radius, cThings, found);
		std::vector<SceneObject *> things;
		for (const Collider *collider : found)
			if (const Destruction *const thing = collider->GetObject().GetAbove<Destruction>())
				if (std::ranges::find(things, &thing->GetObject()) == things.end()) things.push_back(&thing->GetObject());
		for (SceneObject *thing : things)
		{
			const Vec3 way = thing->GetPosition() - inMiddle;
			if (thing != &GetObject())
				AreaExplosion::ApplyDamageToSurrounding(m_Damage / AreaExplosion::cDamageAround, &GetObject(), GetObject(), *thing, way.GetNormalized(),
					AreaExplosion::GetPower(way.GetLength(), m_Radius), Destruction::DamageType::Explosion);
		}
	}

	static constexpr uint32_t cThings = 1u << Physics::Layers::BigDynamic | 1u << Physics::Layers::MediumDynamic | 1u << Physics::Layers::SmallDynamic;
};
COMPONENT(Burst);
