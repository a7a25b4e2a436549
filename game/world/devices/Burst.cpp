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
	FIELD(float, m_Damage);													///< Damage at the centre of the burst; 0: no damage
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
		AreaExplosion::DamageAround(m_Damage / AreaExplosion::cDamageAround, &GetObject(), GetObject(), m_Radius, Destruction::DamageType::Explosion);
		Physics::CreateExplosion(middle, m_Radius, m_Force, Physics::LayerMask::AllDynamicObjects);
		return true;
	}
};
COMPONENT(Burst);
