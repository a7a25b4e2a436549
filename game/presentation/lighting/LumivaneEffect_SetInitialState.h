#pragma once
#include "game/presentation/lighting/LightMapRegion.h"

/// Shows one light version when the level begins, and whenever it is enabled again
class LumivaneEffect_SetInitialState_Switcher final : public Component
{
public:
	FIELD(Ref<LightMapRegion>, m_LightMapRegion);
	FIELD(int, m_VersionToSet, 0);

private:
	void				OnEnabled() override								{ m_LightMapRegion->SetVersion(m_VersionToSet); }
	void				OnFirstRun() override								{ m_LightMapRegion->SetVersion(m_VersionToSet); }
};

/// Gives blended light versions their weight when the level begins
class LumivaneEffect_SetInitialState_Blending final : public Component
{
public:
	FIELD(Ref<LightMapRegion>, m_LightMapRegion);
	FIELD(std::vector<int>, m_VersionsToSet);
	FIELD(float, m_InitialWeight, 1);

private:
	void				OnFirstRun() override
	{
		for (const int version : m_VersionsToSet) m_LightMapRegion->SetWeight(version, m_InitialWeight);
	}
};
