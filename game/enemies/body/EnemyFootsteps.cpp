#include "game/enemies/body/EnemyFootsteps.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/core/time/TimeManager.h"
#include "game/enemies/body/FootPlanting.h"

COMPONENT(EnemyFootsteps);

void EnemyFootsteps::OnCreated()
{
	m_Source = &GetObject().Need<AudioSource>();
	if (FootPlanting *const feet = GetObject().GetAbove<FootPlanting>()) feet->OnStepped.Add(this, &EnemyFootsteps::OnStepped);
	TimeManager::RegisterWorldObject(*m_Source, true);
}

void EnemyFootsteps::OnStepped()
{
	const AudioListener *const ears = AudioListener::GetFirst();
	if (ears == nullptr || Clock::Now() < m_NextStep) return;
	const Vec3 place = GetObject().GetPosition();
	if (GetDistance(ears->GetObject().GetPosition(), place) > m_Source->m_MaxDistance) return;
	m_NextStep = Clock::Now() + m_Pause;
	const Footsteps::Clips &clips = Footsteps::GetAt(place, m_Clips);
	if (!clips.empty()) m_Source->PlayOnce(Random::Pick(clips));
}
