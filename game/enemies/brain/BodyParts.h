#pragma once
#include "game/weapons/damage/Destruction.h"

/// What a brain tells others about its humanoid body
struct BodyParts
{
	static BodyParts	Find(const SceneObject &inBody);					///< Logs an error when there is no head; the chest is then used for both

	float				GetHP() const										{ return m_RootDestruction? m_RootDestruction->ActualHP() : 0; }
	float				GetMaxHP() const									{ return m_RootDestruction? m_RootDestruction->MaxHP() : 0; }

	Ref<Destruction>	m_RootDestruction;									///< The first one on the body or below it
	Ref<SceneObject>	m_ChestTransform;									///< The object of m_RootDestruction
	Ref<SceneObject>	m_HeadTransform;									///< The first part below it with "head" in its name
};
