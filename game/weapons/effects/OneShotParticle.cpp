#include "game/weapons/effects/OneShotParticle.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/particles/ParticleSystem.h"

COMPONENT(OneShotParticle);

static constexpr float cSpareTime = 1.2f;									// The effect is destroyed after this multiple of the particle system's duration

void OneShotParticle::OnCreated()
{
	if (m_Particles.empty()) return;
	m_Instance = &World::Copy(*Random::Pick(m_Particles), GetObject().GetPosition(), GetObject().GetRotation());
	m_Instance->SetActive(false);
	if (const ParticleSystem *const system = m_Instance->Get<ParticleSystem>()) m_DestroyAfter = system->m_Duration * cSpareTime;
}

void OneShotParticle::OnDestroyed() { if (m_Instance) World::Destroy(*m_Instance); }

void OneShotParticle::Emit(const SceneObject &inTransform)
{
	if (!m_Instance || Random::Float() < 0.5f) return;
	m_Instance->SetPosition(inTransform.GetPosition());
	m_Instance->SetRotation(inTransform.GetRotation());
	m_Instance->SetActive(true);
	World::Destroy(*m_Instance, m_DestroyAfter);
}
