#include "engine/core/SceneObject.h"

/// Turns its object, a forearm that is attached to the hand, so that it always ends at the elbow, even when an animation turns the hand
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
