#include "game/weapons/archery/BowArrow.h"
#include "engine/core/World.h"
#include "game/core/Physics.h"
#include "game/core/time/Ramp.h"
#include "game/perception/HearManager.h"

COMPONENT(BowArrow);
COMPONENT(BowArrowElectric);

static const MaterialValue cDissolve("_Dissolve");
static constexpr float cDissolveTime = 1;
static constexpr float cQuiverTime = 0.45f, cQuiverAngle = 2.5f, cQuivers = 11;	// How an arrow trembles after a hit: seconds, degrees, number of swings

void BowArrow::OnLaunched()
{
	if (!m_DissolveRenderer) return;
	ShowDissolved(0);
	m_DissolveRenderer->SetEnabled(true);
}

void BowArrow::ShowDissolved(float inPart) { if (m_DissolveRenderer) m_DissolveRenderer->GetOwnMaterial().SetNumber(cDissolve, 1 - inPart); }

void BowArrow::HandleHit(const Vec3 &inDirection, const RayHit &inHit)
{
	StickingMissile::HandleHit(inDirection, inHit);
	// Enemies hear an arrow that hits something, but not one that hits the level itself
	if (inHit.m_Collider && OwnerBrain && !Physics::IsOn(Physics::LayerMask::AllStaticObjects, inHit.m_Collider->GetObject()))
		HearManager::OnSoundCreated(*OwnerBrain);
}

Task BowArrow::Quiver()
{
	const Quat rest = GetObject().GetLocalRotation();
	co_await Ramp(cQuiverTime, [this, rest](float inPart)
	{
		const float angle = cQuiverAngle * (1 - inPart) * (1 - inPart) * std::sin(2 * cPi * cQuivers * inPart);
		GetObject().SetLocalRotation(rest * Quat::FromAxis(cRight, angle));
	});
}

Task BowArrow::EndStuck()
{
	StartTask(this, Quiver());
	co_await WaitStuck(m_DisposeAfter);
	co_await Ramp(cDissolveTime, [this](float inPart) { ShowDissolved(inPart); });
	if (m_DissolveRenderer) m_DissolveRenderer->SetEnabled(false);
	TryDestroy();
}

// ---- The electric arrow

void BowArrowElectric::OnLaunched()
{
	BowArrow::OnLaunched();
	m_ElectricEffect = &ParalyzerBullet::CreateElectricEffect(m_RenderInfo, m_AcrParameters, m_HitSounds, GetObject());
	for (const Ref<Light> &light : m_Lights)
		if (light) light->SetEnabled(true);
}

void BowArrowElectric::OnDisabled()
{
	BowArrow::OnDisabled();
	StopCrackling();
}

void BowArrowElectric::StopCrackling()
{
	if (m_ElectricEffect) World::Destroy(*m_ElectricEffect);
	m_ElectricEffect = nullptr;
	for (const Ref<Light> &light : m_Lights)
		if (light) light->SetEnabled(false);
}

void BowArrowElectric::HandleHit(const Vec3 &inDirection, const RayHit &inHit)
{
	StopCrackling();
	BowArrow::HandleHit(inDirection, inHit);
	if (inHit.m_Collider && ParalyzerBullet::CanCrackle(inHit.m_Collider->GetObject()))
		ParalyzerBullet::CreateElectricEffect(m_RenderInfo, m_AcrParameters, m_HitSounds, inHit.m_Collider->GetObject());
}
