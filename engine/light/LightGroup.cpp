#include "engine/light/LightGroup.h"

COMPONENT(LightGroup);
COMPONENT(KeepsLight);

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
	for (const Lamp &lamp : m_Lamps) if (lamp.m_Light) lamp.m_Light->m_Intensity = lamp.m_Intensity * inWeight;
	const float root = std::sqrt(std::max(0.0f, inWeight));
	for (const Glow &glow : m_Glows)
		if (glow.m_Renderer)
		{
			Material &material = glow.m_Renderer->GetOwnMaterial(glow.m_Part);
			material.SetColor(Material::cColor, Color{ glow.m_Color.r * root, glow.m_Color.g * root, glow.m_Color.b * root, glow.m_Color.a });
			material.SetNumber(cGlow, glow.m_Glow * std::min(1.0f, inWeight));
		}
}
