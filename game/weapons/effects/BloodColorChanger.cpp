#include "game/weapons/effects/BloodColorChanger.h"
#include "game/core/settings/GameSettings.h"

COMPONENT(BloodColorChanger);

void BloodColorChanger::OnCreated()
{
	m_THIS = this;
	FilterAll();
	for (const Res<Material> &material : m_AdditionalMaterials) Filter(material);
}

void BloodColorChanger::OnDestroyed()
{
	SwitchColorToRed();
	m_THIS = { };
}

void BloodColorChanger::FilterAll() { for (Material *material : Material::GetAll()) Filter(material); }

void BloodColorChanger::Filter(const Res<Material> &inMaterial)
{
	if (!inMaterial) return;
	static const MaterialValue cMarks("_CopyTex");							// The texture with the stains on a figure's clothes and skin
	const auto shows = [&](MaterialValue inValue) { return std::ranges::count(m_Textures, inMaterial->GetTexture(inValue)) > 0; };
	if (!shows(Material::cMainTexture) && !shows(cMarks)) return;
	for (ShaderSwitch &shaders : m_Shaders)
	{
		const Res<Shader> &shader = inMaterial->GetShader();
		const bool isKnown = std::find(shaders.Materials.begin(), shaders.Materials.end(), inMaterial) != shaders.Materials.end();
		if (!isKnown && (shader == shaders.m_ShadersRed || shader == shaders.m_ShadersGreen)) shaders.Materials.push_back(inMaterial);
	}
}

/// Chooses the colour of the blood at once, and again half a second later, for materials that were made or loaded in between
Task BloodColorChanger::ChooseColor()
{
	const auto choose = [this]() { if (GameSettings::Defaults().m_GreenBlood) Paint(false); };
	choose();
	for (int frame = 0; frame < 3; ++frame) co_await NextFrame();
	co_await Seconds(0.5);
	choose();
}

void BloodColorChanger::Switch(bool inToRed)
{
	if (m_THIS && m_THIS->m_IsSwitchedToRed != inToRed) m_THIS->Paint(inToRed);
}

void BloodColorChanger::Paint(bool inRed)
{
	FilterAll();															// Finds new materials, too, since each enemy gets its own when it appears
	for (const ShaderSwitch &shaders : m_Shaders)
		for (const Res<Material> &material : shaders.Materials) material->SetShader(inRed? shaders.m_ShadersRed : shaders.m_ShadersGreen);
	m_IsSwitchedToRed = inRed;
}
