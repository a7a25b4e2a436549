#include "game/presentation/lighting/LightMapRegion.h"
#include "engine/core/Log.h"
#include "engine/light/BakedLight.h"

COMPONENT(LightMapRegion, .m_Operations = { OPERATION(LightMapRegion, SetVersion) });

template <class List, class T> static bool Contains(const List &inList, const T &inValue)
{
	return std::find(inList.begin(), inList.end(), inValue) != inList.end();
}

bool LightMapRegion::IsOn(size_t inGroup, size_t inVersion) const
{
	return Contains(m_LightMapVersionDefinitions[inVersion].m_LightGroupCombination, int(inGroup));
}

/// Collects the lights or renderers of all groups that are on in a version
template <class T> std::vector<Ref<T>> LightMapRegion::GetMembers(size_t inVersion, std::vector<Ref<T>> LightHolder::*inList) const
{
	std::vector<Ref<T>> members;
	for (size_t group = 0; group < m_LightGroups.size(); ++group)
		if (IsOn(group, inVersion)) std::ranges::copy(m_LightGroups[group].*inList, std::back_inserter(members));
	return members;
}

void LightMapRegion::OnCreated()
{
	const size_t numVersions = m_LightMapVersionDefinitions.size();
	std::vector<Ref<Light>> lights;
	std::vector<Ref<Renderer>> renderers;
	for (size_t version = 0; version < numVersions; ++version)
	{
		for (const Ref<Light> &light : GetMembers(version, &LightHolder::m_Lights))
			if (light && !light->m_IsBaked && !Contains(lights, light)) lights.push_back(light);
		for (const Ref<Renderer> &renderer : GetMembers(version, &LightHolder::m_Renderers))
			if (renderer && renderer->IsEnabled() && !Contains(renderers, renderer)) renderers.push_back(renderer);
	}
	m_Weights.resize(numVersions);
	m_LightVersions.resize(numVersions);
	m_RendererVersions.resize(numVersions);
	for (size_t version = 0; version < numVersions; ++version)
	{
		for (const Ref<Light> &light : lights)
			m_LightVersions[version].push_back({ light, light->m_Intensity, Contains(GetMembers(version, &LightHolder::m_Lights), light) });
		for (const Ref<Renderer> &renderer : renderers)
			m_RendererVersions[version].push_back({ renderer, Contains(GetMembers(version, &LightHolder::m_Renderers), renderer) });
	}
	m_IsStarted = true;
}

void LightMapRegion::OnFirstRun()
{
	for (const LightHolder &group : m_LightGroups)
		if (!group.m_Name.empty() && !BakedLight::HasGroup(group.m_Name)) Log::Error(GetPath(), ": there is no LightGroup \"", group.m_Name, "\"");
}

bool LightMapRegion::HasVersion(int inIndex) const
{
	if (size_t(inIndex) < m_Weights.size()) return true;
	Log::Error(GetPath(), ": there is no light version ", inIndex);
	return false;
}

void LightMapRegion::SetVersion(int inIndex)
{
	if (!m_IsStarted || !HasVersion(inIndex)) return;
	for (size_t group = 0; group < m_LightGroups.size(); ++group) BakedLight::SetWeight(m_LightGroups[group].m_Name, IsOn(group, inIndex)? 1 : 0);
	for (const LightBlendingInfo &info : m_LightVersions[inIndex])
	{
		if (!info.m_Light) continue;
		info.m_Light->SetEnabled(info.m_Enabled);
		info.m_Light->m_Intensity = info.m_Enabled? info.m_OriginalIntensity : 0;
	}
	for (const RendererBlendingInfo &info : m_RendererVersions[inIndex])
		if (info.m_Renderer) info.m_Renderer->SetEnabled(info.m_Enabled);
}

void LightMapRegion::SetWeight(int inIndex, float inWeight)
{
	if (!m_IsStarted || !HasVersion(inIndex)) return;
	if (m_LightMapVersionDefinitions[inIndex].m_WantBlendThis)
	{
		m_Weights[inIndex] = std::max(0.0f, inWeight);
		for (size_t group = 0; group < m_LightGroups.size(); ++group)
		{
			float sum = 0;
			for (size_t version = 0; version < m_Weights.size(); ++version)
				if (IsOn(group, version)) sum += m_Weights[version];
			BakedLight::SetWeight(m_LightGroups[group].m_Name, sum);
		}
	}
	for (const LightBlendingInfo &info : m_LightVersions[inIndex])
	{
		if (!info.m_Enabled || !info.m_Light) continue;
		info.m_Light->m_Intensity = info.m_OriginalIntensity * inWeight;
		info.m_Light->SetEnabled(info.m_Light->m_Intensity > 0);
	}
}
