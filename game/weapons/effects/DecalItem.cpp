#include "game/weapons/effects/DecalManager.h"

/// Lets a level have one kind of decals
class DecalItem : public Component
{
	FIELD(DecalManager::DecalType, m_DecalType);
	FIELD(Res<Template>, m_DecalTemplate);									///< With a DecalSet
	FIELD(float, m_DecalProjectorOffset, 0.5f);								///< The farthest that the picture is thrown from
	FIELD(Vec3, m_DecalProjectorScale, 0.2f, 2, 0.2f);						///< Its box, at scale 1. It begins half its scale above the surface, so it must be higher than 1
	FIELD(float, m_CullingAngle, 90);
	FIELD(float, m_DecalMinimalDistance, 1);								///< To the next one of its kind
	FIELD(int, m_MaxDecals, 5);

	void			OnEnabled() override									{ DecalManager::RegisterDecal(m_DecalType, m_DecalTemplate, m_DecalProjectorOffset, m_DecalProjectorScale, m_CullingAngle, m_DecalMinimalDistance, m_MaxDecals); }
	void			OnDisabled() override									{ DecalManager::UnregisterDecal(m_DecalType); }
};
COMPONENT(DecalItem);
