#include "engine/light/LightGroup.h"
#include "engine/light/BakedLight.h"

COMPONENT(LightGroup, .m_Operations = { OPERATION(LightGroup, SetWeight) });
COMPONENT(KeepsLight);

static const MaterialValue cGlow("_Glow");
static std::vector<LightGroup *> sGroups;

float LightChannel::GetWeight() const
{
	const float weight = BakedLight::GetWeight(m_Group);
	return std::clamp((weight - m_OffAt) / std::max(m_OnAt - m_OffAt, 1e-6f), 0.0f, std::max(1.0f, weight));
}

const std::vector<LightGroup *> &LightGroup::GetAll() { return sGroups; }
bool LightGroup::Dims(const Material &inMaterial) { return inMaterial.GetNumber(cGlow) > 0 || inMaterial.m_Blend == EBlend::Add; }
void LightGroup::OnCreated() { sGroups.push_back(this); }
void LightGroup::OnDestroyed() { std::erase(sGroups, this); }
void LightGroup::SetWeight(float inWeight) { BakedLight::SetWeight(m_Name, inWeight); }

void LightGroup::FindLamps()
{
	auto isOwn = [this](const Component *inPart) { return inPart->GetObject().GetAbove<LightGroup>() == this; };
	for (Light *light : GetObject().GetAllBelow<Light>(EInactive::Include))
		if (isOwn(light)) m_Lamps.push_back({ light, light->m_Intensity });
	for (Renderer *renderer : GetObject().GetAllBelow<Renderer>(EInactive::Include))
		for (int part = 0; part < int(renderer->m_Materials.size()); ++part)
		{
			const Res<Material> &material = renderer->m_Materials[part];
			if (!material || !Dims(*material) || !isOwn(renderer)) continue;
			m_Glows.push_back({ renderer, part, material->GetColor(Material::cColor) });
		}
}

void LightGroup::Shine(float inWeight)
{
	if (std::exchange(m_Weight, inWeight) == inWeight) return;
	if (!std::exchange(m_IsKnown, true)) FindLamps();
	for (const Lamp &lamp : m_Lamps)
		if (lamp.m_Light) lamp.m_Light->m_Intensity = lamp.m_Intensity * inWeight;
	// Glowing surfaces dim less than the light of their lamps. The glass of a lamp that is off is dull, but not black
	static constexpr float cDull = 0.14f;
	const float root = std::sqrt(std::max(0.0f, inWeight));
	for (const Glow &surface : m_Glows)
		if (surface.m_Renderer)
		{
			const Color &color = surface.m_Color;
			Material &material = surface.m_Renderer->GetOwnMaterial(surface.m_Part);
			const float share = material.m_Blend == EBlend::Add? root : std::max(root, cDull);
			material.SetColor(Material::cColor, { color.r * share, color.g * share, color.b * share, color.a });
		}
}
