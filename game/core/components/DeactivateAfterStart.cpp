#include "engine/core/SceneObject.h"

/// For objects that others must find created, but switched off
class DeactivateAfterStart : public Component
{
	void			OnFirstRun() override
	{
		GetObject().SetActive(false);
		SetEnabled(false);
	}
};
COMPONENT(DeactivateAfterStart);
