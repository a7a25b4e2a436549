#include "engine/core/Component.h"
#include "engine/core/SceneObject.h"

/// Switches an object that costs much computing time on only while the player is in the trigger volume on this object
class Exhibit : public Component
{
	FIELD(Ref<SceneObject>, m_Shown);

	void OnFirstRun() override						{ if (m_Shown && !m_IsWatched) m_Shown->SetActive(false); }
	void OnEntered(const Contact &) override		{ Show(true); }
	void OnLeft(const Contact &) override			{ Show(false); }

	void Show(bool inIsWatched)
	{
		m_IsWatched = inIsWatched;
		if (m_Shown) m_Shown->SetActive(inIsWatched);
	}

	bool m_IsWatched = false;
};
COMPONENT(Exhibit);
