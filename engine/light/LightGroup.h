#pragma once
#include "engine/core/SceneObject.h"
#include "engine/picture/Light.h"
#include "engine/picture/Renderer.h"

/// Lamps and glowing surfaces below it shine or fail together, with the light that is baked from them
class LightGroup final : public Component
{
public:
	FIELD(std::string, m_Name);												///< Several of the same name are one group
	FIELD(bool, m_IsOn, true);												///< At first

	void				SetWeight(float inWeight);							///< Of the whole group: see BakedLight::SetWeight. Messages and scripts can call it
	void				Shine(float inWeight);								///< Only what is below it; BakedLight calls it

private:
	struct Lamp { Ref<Light> m_Light; float m_Intensity; };
	struct Glow { Ref<Renderer> m_Renderer; int m_Part; Color m_Color; float m_Glow; };

	bool				m_IsKnown = false;									///< How bright they are by themselves
	std::vector<Lamp>	m_Lamps;
	std::vector<Glow>	m_Glows;
};

/// Things at and below it may move, but light is baked for them as they stand at first: doors, which are baked shut
class KeepsLight final : public Component { };
