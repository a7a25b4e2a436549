#include "engine/light/LightGroup.h"
#include "engine/light/BakedLight.h"

COMPONENT(LightGroup, .m_Operations = { OPERATION(LightGroup, SetWeight) });
COMPONENT(KeepsLight);

void LightGroup::SetWeight(float inWeight) { BakedLight::SetWeight(m_Name, inWeight); }

void LightGroup::Shine(float inWeight)
{
	static const MaterialValue cGlow("_Glow");
	if (!std::exchange(m_IsKnown, true))
	{
		for (Light *light : GetObject().GetAllBelow<Light>(EInactive::Include)) m_Lamps.push_back({ light, light->m_Intensity });
		for (Renderer *renderer : GetObject().GetAllBelow<Renderer>(EInactive::Include))
			for (int part = 0; part < int(renderer->m_Materials.size()); ++part)
				if (const Res<Material> &material = renderer->m_Materials[part]; material && material->GetNumber(cGlow) > 0) m_Glows.push_back({ renderer, part, material->GetColor(Material::cColor), material->GetNumber(cGlow) });
	}
	for (const Lamp &lamp : m_Lamps)
		if (lamp.m_Light) lamp.m_Light->m_Intensity = lamp.m_Intensity * inWeight;
	const float root = std::sqrt(std::max(0.0f, inWeight)), glow = Clamp01(inWeight * 8);	// Dim lamps still shine; dead ones are seen by the light of others
	for (const Glow &surface : m_Glows)
		if (surface.m_Renderer)
		{
			const Color &color = surface.m_Color;
			Material &material = surface.m_Renderer->GetOwnMaterial(surface.m_Part);
			material.SetColor(Material::cColor, { color.r * root, color.g * root, color.b * root, color.a });
			material.SetNumber(cGlow, surface.m_Glow * glow);
		}
}
