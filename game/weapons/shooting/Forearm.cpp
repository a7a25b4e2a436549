#include "engine/core/SceneObject.h"

/// Keeps its object between a hand and the elbow, whatever clips do to the hand
class Forearm : public Component
{
	void			OnLate() override
	{
		if (!m_Elbow) return;
		const Vec3 reach = GetObject().GetPosition() - m_Elbow->GetPosition();
		GetObject().SetRotation(Quat::LookAt(reach, GetObject().GetParent()->GetUp()));
	}

	FIELD(Ref<SceneObject>, m_Elbow);
};
COMPONENT(Forearm);
