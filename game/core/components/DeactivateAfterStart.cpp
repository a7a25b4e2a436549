#include "engine/core/SceneObject.h"

/// Switches its object off at its first run. Until then, other components can find the object
class DeactivateAfterStart : public Component
{
	void			OnFirstRun() override
	{
		GetObject().SetActive(false);
		SetEnabled(false);
	}
};
COMPONENT(DeactivateAfterStart);
