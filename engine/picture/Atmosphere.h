#pragma once
#include "engine/core/SceneObject.h"

/// Sets the fog and the ambient light of its scene
class Atmosphere final : public Component
{
public:
	FIELD(Color, m_Ambient, 0.2f, 0.2f, 0.2f, 1);
	FIELD(Color, m_Fog, 0.05f, 0.09f, 0.11f, 1);
	FIELD(float, m_FogDensity, 0);

private:
	void			OnEnabled() override;
};
