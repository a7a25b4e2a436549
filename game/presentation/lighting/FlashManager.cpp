#include "game/presentation/lighting/FlashManager.h"
#include "game/weapons/effects/DecalManager.h"

COMPONENT(FlashManager);

using Coefficients = std::array<float, 27>;									///< Red, green and blue for each of the nine basis functions of spherical harmonics

static Coefficients AddSHDirectionalLight(const Color &inColor, const Vec3 &inDirection, float inIntensity)
{
	static constexpr float cNormalization = 16 * cPi / 17;
	const float x = inDirection.x, y = inDirection.y, z = inDirection.z;
	const float basis[9] = { 0.2820948f, -0.48860252f * y, 0.48860252f * z, -0.48860252f * x, 1.0925485f * x * y, -1.0925485f * y * z,
		0.9461747f * (z * z - 1.0f / 3), -1.0925485f * x * z, 0.54627424f * (x * x - y * y) };
	const float channels[3] = { inColor.r, inColor.g, inColor.b };
	Coefficients coefficients;
	for (size_t i = 0; i < coefficients.size(); ++i) coefficients[i] = channels[i % 3] * 2 * inIntensity * cNormalization * basis[i / 3];
	return coefficients;
}

static void ApplySHxToMaterial(Material &ioMaterial, const Coefficients &inLight)
{
	static const MaterialValue cNames[] = { MaterialValue("_FlashSHAr"), MaterialValue("_FlashSHAg"), MaterialValue("_FlashSHAb"),
		MaterialValue("_FlashSHBr"), MaterialValue("_FlashSHBg"), MaterialValue("_FlashSHBb"), MaterialValue("_FlashSHC") };
	const DecalManager::SHConstants sh = DecalManager::ComputeSHx(inLight);
	const MaterialValue *name = cNames;
	for (const Vec4 &value : { sh.SHAr, sh.SHAg, sh.SHAb, sh.SHBr, sh.SHBg, sh.SHBb, sh.SHC })
		ioMaterial.SetColor(*name++, { value.x, value.y, value.z, value.w });
}

void FlashManager::RegisterRenderer(Renderer &inRenderer)
{
	if (!m_THIS) return;
	const Res<Material> material = &inRenderer.GetOwnMaterial();
	if (std::ranges::any_of(m_THIS->m_Renderers, [&](const Holder &inHolder) { return inHolder.m_Material == material; })) return;
	ApplySHxToMaterial(*material, { });										// Makes the shader programs now, so that the first flash needn't wait for them
	m_THIS->m_Renderers.push_back({ &inRenderer, material });
}

void FlashManager::UnregisterRenderer(const Renderer &inRenderer)
{
	if (m_THIS) std::erase_if(m_THIS->m_Renderers, [&](const Holder &inHolder) { return inHolder.m_Renderer.Get() == &inRenderer; });
}

void FlashManager::ShowLight(const Color &inColor, const Vec3 &inPostion, float inIntensity, float inMaxDist)
{
	if (!m_THIS) return;
	std::erase_if(m_THIS->m_Renderers, [](const Holder &inHolder) { return !inHolder.m_Renderer; });
	for (const Holder &holder : m_THIS->m_Renderers)
	{
		const Vec3 way = inPostion - holder.m_Renderer->GetObject().GetPosition();
		const float distance2 = way.GetLengthSquared(), reach2 = inMaxDist * inMaxDist;
		const Vec3 direction = distance2 > 0? way / std::sqrt(distance2) : cUp;
		const float falloff = distance2 < reach2? 1 - distance2 / reach2 : 0;
		ApplySHxToMaterial(*holder.m_Material, AddSHDirectionalLight(inColor, direction, inIntensity * falloff));
	}
}
