#include "game/weapons/explosives/GrenadeBulletBase.h"
#include "engine/core/Clock.h"
#include "game/perception/HearManager.h"
#include "game/perception/IBrain.h"

COMPONENT(FragGrenadeBullet);
COMPONENT(ElectricGrenadeBullet);

static constexpr float cIsSafeFor = 0.4f, cBeepsAfter = 1;					// Seconds after the throw
static constexpr uint32_t cSetOffBy = Physics::LayerMask::Enemy | Physics::LayerMask::ShotsByPlayerHitEnemy | Physics::LayerMask::EnemyTriggerCollider;

void GrenadeBulletBase::OnCreated()
{
	if (m_Renderer) m_Renderer->SetEnabled(false);
	fp_Bullet::OnCreated();
}

void GrenadeBulletBase::OnEnabled()
{
	Arm();
	m_ExplodeMinTime = Clock::Now() + cIsSafeFor;
	if (RigidBody *const body = GetObject().Get<RigidBody>()) body->AddVelocity(GetObject().GetForward() * m_ThrowSpeed);
	if (m_Renderer) m_Renderer->SetEnabled(true);
	fp_Bullet::OnEnabled();
}

Task GrenadeBulletBase::HandleBulletMovement(float, float)
{
	co_await Seconds(m_AutoExplode);
	Explode();
}

void GrenadeBulletBase::OnTouching(const Contact &inContact) { if (Clock::Now() >= m_ExplodeMinTime && DoCollisionCheck(inContact.GetOther())) Explode(); }

void GrenadeBulletBase::Explode()
{
	if (!BeginExplosion()) return;
	Show(m_Explosion.Get());
	DamageAround(Damage, Owner.Get(), GetObject(), m_Radius, m_DamageType);
	if (OwnerBrain) HearManager::OnSoundCreated(*OwnerBrain);
	if (m_Renderer) m_Renderer->SetEnabled(false);
	TryDestroy();
}

// ---- The shock grenade

void ElectricGrenadeBullet::OnEnabled()
{
	GrenadeBulletBase::OnEnabled();
	StartTask(this, Beep());
}

Task ElectricGrenadeBullet::Beep()
{
	co_await Seconds(cBeepsAfter);
	if (!HasExploded()) AudioSource::PlayAt(m_Beeps, GetObject().GetPosition());
}

bool ElectricGrenadeBullet::DoCollisionCheck(const SceneObject &inTouched) { return Physics::IsOn(cSetOffBy, inTouched); }
