#include "engine/picture/Light.h"
#include "engine/picture/Picture.h"

COMPONENT(Light);

static std::vector<Light *> sLights;
const std::vector<Light *> &Light::GetAll() { return sLights; }

void Light::OnEnabled() { sLights.push_back(this); }
void Light::OnDisabled() { std::erase(sLights, this); }

Vec3 Light::GetAllAt(const Vec3 &inPoint, int inLayer)
{
	Vec3 sum = ToLight(Picture::GetAmbient());
	for (const Light *light : sLights)										// As the shaders reckon it
	{
		if ((light->m_Layers >> inLayer & 1) == 0) continue;
		float strength = light->m_Intensity;
		if (light->m_Kind != ELight::Directional)
		{
			const Vec3 way = inPoint - light->GetObject().GetPosition();
			const float distance2 = way.GetLengthSquared(), fade = 1 - distance2 / std::max(light->m_Range * light->m_Range, 1e-6f);
			if (fade <= 0) continue;
			strength *= fade * fade / (distance2 + 0.05f);
			if (light->m_Kind == ELight::Spot)
			{
				const float edge = light->m_SpotAngle / 2, full = light->m_SpotAngle / 2.6f;
				strength *= Clamp01((edge - GetAngle(light->GetObject().GetForward(), way)) / std::max(edge - full, cNear));
			}
		}
		sum += ToLight(light->m_Color) * strength;
	}
	return sum;
}
