#include "game/weapons/archery/CrossbowBolt.h"
#include "engine/sound/AudioSource.h"
#include "game/core/time/TimeManager.h"
#include "game/perception/HearManager.h"

COMPONENT(CrossbowBolt);

static constexpr float cFuse = 1, cRadius = 3;

void CrossbowBolt::OnLaunched()
{
	Arm();
	if (m_BoltRenderer) m_BoltRenderer->SetEnabled(true);
}

Task CrossbowBolt::EndStuck()
{
	if (AudioSource *const beeps = AudioSource::PlayAt(m_Beeps, GetObject().GetPosition())) TimeManager::RegisterWorldObject(*beeps, false);
	co_await WaitStuck(cFuse);
	Explode();
}

void CrossbowBolt::Explode()
{
	if (!BeginExplosion()) return;
	// The explosion is turned so that it can leave its burn mark on the object in which the bolt sticks
	Show(m_Explosion.Get(), Quat::LookAt(-GetObject().GetForward()));
	// At its centre, the blast does as much damage to enemies as the bolt itself, and more while enemies are tougher (DamageManager::m_BlastsKeepUp)
	DamageAround(Damage / cDamageAround, Owner.Get(), GetObject(), cRadius, Destruction::DamageType::Explosion);
	if (OwnerBrain) HearManager::OnSoundCreated(*OwnerBrain);
	if (m_BoltRenderer) m_BoltRenderer->SetEnabled(false);
	TryDestroy();
}
