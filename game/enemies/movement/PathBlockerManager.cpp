#include "engine/core/SceneObject.h"

/// Its children are obstacles for path-finding alone: they are switched off once the ground has been measured
class PathBlockerManager final : public Component
{
	void OnFirstRun() override
	{
		for (SceneObject *child : GetObject().GetChildren()) child->SetActive(false);
	}
};

COMPONENT(PathBlockerManager);
