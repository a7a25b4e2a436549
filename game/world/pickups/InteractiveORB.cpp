#include "engine/core/World.h"
#include "engine/sound/AudioSource.h"
#include "game/weapons/damage/Destruction.h"
#include "game/world/pickups/Finds.h"

/// An orb to be shot, one of a mission's collectibles. It needs a Destruction on its object
class InteractiveORB : public Component
{
public:
	FIELD(Res<AudioClip>, m_DestroySound);
	FIELD(Res<Template>, m_DestroyParticle);

private:
	void				OnCreated() override;
	bool				OnDestruction(Destruction &inSender, float inDamage, Destruction::DamageType inType);
};
COMPONENT(InteractiveORB);

static constexpr float cEffectLife = 7;										// Seconds

void InteractiveORB::OnCreated()
{
	GetObject().Need<Destruction>().OnDestructionEvent.Add(this, &InteractiveORB::OnDestruction);
	++GetMissionStatistic().m_Other.OrbTotal;
}

bool InteractiveORB::OnDestruction(Destruction &, float, Destruction::DamageType)
{
	StatisticData &statistic = GetMissionStatistic();
	++statistic.m_Shooting.ShotsHit;
	++statistic.m_Other.OrbDestroyed;
	AudioSource::PlayAt(m_DestroySound, GetObject().GetPosition());
	if (m_DestroyParticle) World::Destroy(World::Copy(*m_DestroyParticle, GetObject().GetPosition(), GetObject().GetRotation()), cEffectLife);
	ShowPickUpMessage(Text("Orb ", statistic.m_Other.OrbDestroyed, "/", statistic.m_Other.OrbTotal, " destroyed!"));
	return true;
}
