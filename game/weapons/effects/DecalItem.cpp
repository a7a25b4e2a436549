#include "game/weapons/effects/DecalManager.h"

/// Registers one type of decals for the level
class DecalItem : public Component
{
	FIELD(DecalManager::DecalType, m_DecalType);
	FIELD(Res<Template>, m_DecalTemplate);									///< Must have a DecalSet
	FIELD(float, m_DecalProjectorOffset, 0.5f);								///< Greatest distance in metres of the projector from the surface
	/// Size of the projector's box at scale 1. The centre of the box can be half the scale above the surface, so the box must be higher than 1
	FIELD(Vec3, m_DecalProjectorScale, 0.2f, 2, 0.2f);
	FIELD(float, m_CullingAngle, 90);
	FIELD(float, m_DecalMinimalDistance, 1);								///< Smallest distance in metres between two decals of this type
	FIELD(int, m_MaxDecals, 5);

	void			OnEnabled() override
	{
		DecalManager::RegisterDecal(m_DecalType, m_DecalTemplate, m_DecalProjectorOffset, m_DecalProjectorScale, m_CullingAngle, m_DecalMinimalDistance,
			m_MaxDecals);
	}
	void			OnDisabled() override									{ DecalManager::UnregisterDecal(m_DecalType); }
};
COMPONENT(DecalItem);
