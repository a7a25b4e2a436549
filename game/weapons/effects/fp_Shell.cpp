#include "game/weapons/effects/fp_Shell.h"
#include "engine/core/Random.h"
#include "engine/physics/Collider.h"
#include "engine/sound/AudioSource.h"

COMPONENT(fp_Shell);

// cFallsFor: seconds until a shell is heard. cSilence: multiple of the sound's length for which other shells are silent
static constexpr float cFallsFor = 0.6f, cSilence = 1.2f;
static constexpr float cSpareTime = 0.5f;

void fp_Shell::OnCreated()
{
	PooledBehavior::OnCreated();
	m_BlockSoundTime = 0;
	if (Collider *const collider = GetObject().Get<Collider>()) collider->SetEnabled(false);
}

void fp_Shell::OnEnabled()
{
	if (m_OriginalScale == Vec3()) m_OriginalScale = GetObject().GetLocalScale();
	GetObject().SetLocalScale(m_OriginalScale);
	m_RemoveTime = Clock::Now() + LifeTime;
	if (m_BounceSounds.empty() || Clock::Now() <= m_BlockSoundTime) return;
	const Res<AudioClip> clip = Random::Pick(m_BounceSounds);
	if (!clip) return;
	m_BlockSoundTime = Clock::Now() + clip->GetLength() * cSilence;
	StartTask(this, SoundBounce(clip));
}

Task fp_Shell::SoundBounce(Res<AudioClip> inClip)
{
	co_await Seconds(cFallsFor);
	if (AudioSource *const source = GetObject().Get<AudioSource>()) source->PlayOnce(inClip);
}

void fp_Shell::OnFrame() { if (Clock::Now() > m_RemoveTime + cSpareTime) ReturnThisToPool(); }
