#include "engine/core/ComponentClass.h"
#include "engine/core/Log.h"

/// Marks a moment for a developer: a line in the log takes the place of a debugger's pause
class UnloadAll : public Component
{
	void				OnFirstRun() override								{ Log::Info(GetPath(), " asks the debugger to pause"); }
};
COMPONENT(UnloadAll);
