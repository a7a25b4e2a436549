#include "game/weapons/effects/fp_MuzzleFlash.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "game/core/Physics.h"
#include "game/core/time/TimeManager.h"

COMPONENT(fp_MuzzleFlash);

static const MaterialValue cTint("_TintColor");
static constexpr float cFullOpacity = 0.5f;
static constexpr uint32_t cDynamicLayers = Physics::LayerMask::AllDynamicObjects;
static constexpr uint32_t cStaticLayers = Physics::LayerMask::AllStaticObjects;

void fp_MuzzleFlash::OnCreated()
{
	GetObject().SetLayer(Physics::Layers::Weapon);
	m_Renderer = GetObject().Get<Renderer>();
	if (m_Renderer) m_Color = m_Renderer->GetOwnMaterial().GetColor(cTint).WithAlpha(0);
	if (Light *const light = GetObject().GetBelow<Light>(EInactive::Include))
	{
		const std::string name = light->GetObject().GetName();
		m_Lights[int(LightCategory::DynamicObjects)] = CreateAndSetupLight(*light, cDynamicLayers, name + "-Dynamic");
		m_Lights[int(LightCategory::StaticScene)] = CreateAndSetupLight(*light, cStaticLayers, name + "-Static");
		light->GetObject().SetName(GetObject().GetName() + name + "-ForWeapon");
		light->m_Layers = 1u << Physics::Layers::Weapon;
		m_Lights[int(LightCategory::Weapon)] = light;
		for (LightCategory category : { LightCategory::Weapon, LightCategory::DynamicObjects }) m_Fire.Add(*m_Lights[int(category)]);
		m_FireOnWalls.Add(*m_Lights[int(LightCategory::StaticScene)]);
	}
	Hide();
}

Ref<Light> fp_MuzzleFlash::CreateAndSetupLight(const Light &inSource, LayerSet inLayers, std::string_view inName)
{
	Light &light = World::Create(GetObject().GetName() + std::string(inName), &GetObject()).Add<Light>();
	light.m_Color = inSource.m_Color;
	light.m_Intensity = inSource.m_Intensity;
	light.m_Range = inSource.m_Range;
	light.m_Radius = m_LightRadius;
	light.m_Layers = inLayers;
	light.m_IsFlash = true;
	return &light;
}

/// Separates two lights from the flash, which turns with each shot
void fp_MuzzleFlash::OnFirstRun()
{
	for (LightCategory category : { LightCategory::Weapon, LightCategory::DynamicObjects })
		if (const Ref<Light> light = m_Lights[int(category)]) light->GetObject().SetParent(GetObject().GetParent());
	if (const Ref<Light> light = m_Lights[int(LightCategory::DynamicObjects)]) light->GetObject().SetLocalPosition({ });
}

void fp_MuzzleFlash::Shoot()
{
	GetObject().SetLocalRotation(GetObject().GetLocalRotation() * Quat::FromAxis(cForward, float(Random::Range(0, 360))));
	const bool lightsWalls = m_ActualSkipCounter == m_SkipLightFlash;
	m_ActualSkipCounter = m_ActualSkipCounter + 1 > m_SkipLightFlash? 0 : m_ActualSkipCounter + 1;
	m_Fire.Shoot();
	if (lightsWalls) m_FireOnWalls.Shoot();
	ShowFlame();
}

void fp_MuzzleFlash::Show()
{
	m_Fire.Shoot();
	m_FireOnWalls.Shoot();
	ShowFlame();
}

void fp_MuzzleFlash::ShowFlame()
{
	m_FrameRendered = false;
	if (m_Renderer) m_Renderer->SetEnabled(true);
	SetOpacity(cFullOpacity);
}

/// Shows the flame fully for one frame, then fades it. Its light fades more slowly, so that fast fire doesn't flicker
void fp_MuzzleFlash::OnLate()
{
	if (m_ForceShow) return Show();
	const bool isLit = m_Fire.Update(), lightsWalls = m_FireOnWalls.Update();
	if (m_Mark && (isLit || lightsWalls || m_Color.a > 0)) GetObject().SetPosition(m_Mark->GetPosition());
	if (m_Color.a <= 0 || !std::exchange(m_FrameRendered, true)) return;
	SetOpacity(m_Color.a - m_FadeSpeed * Clock::Delta() * 60 * TimeManager::PlayerDeltaTimeMultiplier());
	if (m_Color.a <= 0 && m_Renderer) m_Renderer->SetEnabled(false);
}

void fp_MuzzleFlash::SetOpacity(float inOpacity)
{
	m_Color.a = std::max(0.0f, inOpacity);
	if (m_Renderer) m_Renderer->GetOwnMaterial().SetColor(cTint, m_Color);
}

void fp_MuzzleFlash::Hide()
{
	m_Color.a = 0;
	if (m_Renderer) m_Renderer->SetEnabled(false);
	m_Fire.End();
	m_FireOnWalls.End();
}
