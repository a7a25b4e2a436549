#include "engine/picture/Light.h"
#include "engine/picture/Room.h"

COMPONENT(Light);

static std::vector<Light *> sLights;
const std::vector<Light *> &Light::GetAll() { return sLights; }

void Light::OnEnabled() { sLights.push_back(this); }
void Light::OnDisabled() { std::erase(sLights, this); }

Vec3 Light::GetAllAt(const Vec3 &inPoint, int inLayer)
{
	bool isBaked;
	Vec3 sum = Room::GetLightAt(inPoint, isBaked).m_All;
	for (const Light *light : sLights)
		if ((light->m_Layers >> inLayer & 1) != 0 && !light->m_IsFlash && !(light->m_IsBaked && isBaked))
		{
			const Lamp lamp(*light);
			sum += lamp.m_Color * lamp.GetStrengthAt(inPoint);
		}
	return sum;
}

// For lamps that shine in all directions. This is less than every cosine, so no direction lies beyond the light's edge
static constexpr float cNoEdge = -2;
static constexpr float cSmallestRadius2 = 0.05f;

Lamp::Lamp(const Light &inLight) :
	m_Position(inLight.GetObject().GetPosition()),
	m_Fade(1 / std::max(inLight.m_Range * inLight.m_Range, 1e-6f)),
	m_Color(ToLight(inLight.m_Color) * inLight.m_Intensity),
	m_Softness(1),
	m_Forward(inLight.GetObject().GetForward()),
	m_Edge(cNoEdge)
{
	if (inLight.m_Kind == ELight::Point) m_Edge -= inLight.m_Radius * inLight.m_Radius;
	else if (inLight.m_Kind == ELight::Spot)
	{
		m_Edge = std::cos(ToRadians(inLight.m_SpotAngle / 2));
		m_Softness = 1 / std::max(0.001f, std::cos(ToRadians(inLight.m_SpotAngle / 2.6f)) - m_Edge);
	}
	else if (inLight.m_Kind == ELight::Directional)								// A directional light counts as a very strong, very distant point light
	{
		static constexpr float cFar = 3000;
		m_Position -= m_Forward * cFar;
		m_Color *= cFar * cFar;
		m_Fade = 0;
	}
}

float Lamp::GetStrengthAt(const Vec3 &inPoint) const
{
	const Vec3 way = inPoint - m_Position;
	const float distance2 = way.GetLengthSquared(), fade = std::max(0.0f, 1 - distance2 * m_Fade);
	const float radius2 = std::max(cNoEdge - m_Edge, cSmallestRadius2);
	return Clamp01((way.GetNormalized().Dot(m_Forward) - m_Edge) * m_Softness) * fade * fade / (distance2 + radius2);
}
