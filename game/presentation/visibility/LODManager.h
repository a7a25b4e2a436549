#pragma once
#include "engine/core/Field.h"
#include "game/presentation/LODDefs.h"

/// The levels of detail in force
class LODManager
{
public:
	STATIC_FIELD(LODDefs::LOD, m_GraphicLOD, LODDefs::LOD::High);
	STATIC_FIELD(LODDefs::LOD, m_EffectLOD, LODDefs::LOD::High);

	static LODDefs::LOD	CurrentGraphicLOD()											{ return m_GraphicLOD; }
	static LODDefs::LOD	CurrentEffectLOD()											{ return m_EffectLOD; }
	static void			SetCurrentGraphicLOD(LODDefs::LOD inLevel)					{ if (inLevel != m_GraphicLOD) SetLOD(inLevel, m_EffectLOD); }
	static void			SetCurrentEffectLOD(LODDefs::LOD inLevel)					{ if (inLevel != m_EffectLOD) SetLOD(m_GraphicLOD, inLevel); }
	static void			SetLOD(LODDefs::LOD inGraphic, LODDefs::LOD inEffect)		{ m_GraphicLOD = inGraphic; m_EffectLOD = inEffect; }
};
