#include "game/presentation/visibility/LODManager.h"
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "game/presentation/visibility/PostProcessBase.h"
#include "game/presentation/visibility/SectorGraph.h"

COMPONENT(LODManager, .m_Priority = -110);						// Created before the settings are applied

void LODManager::OnCreated()
{
	m_THIS = this;
	SectorGraph::OnBeforeLODChange();
	m_CurrentGraphicLOD = m_CurrentEffectLOD = LOD::High;
	SectorGraph::OnAfterLODChange();
}

/// Notes the ambient light that the scene has set by now. It is replaced while the details are low
void LODManager::OnFirstRun()
{
	m_OldAmbientColor = Picture::GetAmbient();
	TurnAmbientLightOn(m_CurrentGraphicLOD == LOD::Low);
}

void LODManager::OnDestroyed()
{
	TurnAmbientLightOn(false);
}

void LODManager::SetCurrentGraphicLOD(LOD inLevel)
{
	if (inLevel != m_CurrentGraphicLOD) SetLOD(inLevel, m_CurrentEffectLOD);
}

void LODManager::SetCurrentEffectLOD(LOD inLevel)
{
	if (inLevel != m_CurrentEffectLOD) SetLOD(m_CurrentGraphicLOD, inLevel);
}

void LODManager::SetLOD(LOD inGraphicLOD, LOD inEffectLOD)
{
	if (m_THIS)
	{
		m_THIS->ApplyPreset(inGraphicLOD);
		m_THIS->TurnAmbientLightOn(inGraphicLOD == LOD::Low);
	}
	TurnPostProcess(inGraphicLOD == LOD::X_Treme);
	// Setting the same levels again would restart the rooms' sounds and effects
	if (inGraphicLOD == m_CurrentGraphicLOD && inEffectLOD == m_CurrentEffectLOD) return;
	SectorGraph::OnBeforeLODChange();
	m_CurrentGraphicLOD = inGraphicLOD;
	m_CurrentEffectLOD = inEffectLOD;
	SectorGraph::OnAfterLODChange();
}

void LODManager::ApplyPreset(LOD inGraphicLOD) const
{
	if (m_QualityPresets.empty()) return;
	const QualityPreset &preset = m_QualityPresets[std::clamp(int(inGraphicLOD) - int(LOD::Low), 0, int(m_QualityPresets.size()) - 1)];
	Picture::SetMaxQuality(preset.m_Quality);
	Picture::SetShadows(preset.m_HasShadows);
}

void LODManager::TurnAmbientLightOn(bool inTurnOn) const
{
	if (m_OldAmbientColor) Picture::SetAmbient(inTurnOn? AMBIENT_COLOR_LOW : *m_OldAmbientColor);
}

void LODManager::TurnPostProcess(bool inTurnOn)
{
	for (PostProcessBase *effect : World::FindAll<PostProcessBase>()) effect->SetEnabled(inTurnOn);
}
