#include "engine/core/SceneObject.h"

/// Switches its object off after its first step, so that others find it already created
class DeactivateAfterStart : public Component
{
	void			OnFirstRun() override
	{
		GetObject().SetActive(false);
		SetEnabled(false);
	}
};
COMPONENT(DeactivateAfterStart);
