#include "engine/core/World.h"
#include "game/weapons/effects/SoundParticleTable.h"

/// Defines the sounds and particles for two materials that meet
class SPTableItem : public Component
{
	using SoundID = SoundParticleTable::SoundID;
	FIELD(SoundID, m_Material1);
	FIELD(SoundID, m_Material2);
	FIELD(std::vector<Res<AudioClip>>, m_AudioClipsImapct);
	FIELD(std::vector<Res<AudioClip>>, m_AudioClipsMoving);
	FIELD(std::vector<Res<Template>>, m_ParticleImpact);
	FIELD(std::vector<Res<Template>>, m_ParticleMoving);
	FIELD(float, m_VelocityMultiplier, 1);

	using Systems = std::vector<Ref<ParticleSystem>>;

	void			OnCreated() override;
	void			OnEnabled() override;
	void			OnDisabled() override		{ SoundParticleTable::UnregisterParticleAndSound(m_Material1, m_Material2); }
	Systems			Make(const std::vector<Res<Template>> &inTemplates);

	Systems			m_Impact, m_Moving;
};
COMPONENT(SPTableItem);

void SPTableItem::OnCreated()
{
	m_Impact = Make(m_ParticleImpact);
	m_Moving = Make(m_ParticleMoving);
}

void SPTableItem::OnEnabled()
{
	SoundParticleTable::RegisterParticleAndSound(m_Material1, m_Material2,
		{ m_AudioClipsImapct, m_AudioClipsMoving, m_Impact, m_Moving, m_VelocityMultiplier });
}

SPTableItem::Systems SPTableItem::Make(const std::vector<Res<Template>> &inTemplates)
{
	Systems systems;
	for (const Res<Template> &one : inTemplates)
		if (one && one->GetObject().Get<ParticleSystem>() != nullptr)
		{
			ParticleSystem &system = World::Copy(*one, &GetObject()).Need<ParticleSystem>();
			for (ParticleSystem *part : system.GetObject().GetAllBelow<ParticleSystem>())
			{
				part->m_IsInWorld = true;									// The system moves from hit to hit, but its earlier particles must stay in place
				part->Stop();
				part->Clear();
			}
			systems.emplace_back(&system);
		}
	return systems;
}
