#include "engine/core/ComponentClass.h"
#include "engine/core/Log.h"

/// Retired: CrossUpdater draws the sight. A scene that still has this is told so
class fp_FPSCrosshair : public Component
{
	void				OnGui() override									{ Log::Error("DO NOT USE THIS!"); }
};
COMPONENT(fp_FPSCrosshair);
