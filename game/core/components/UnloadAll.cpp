#include "engine/core/ComponentClass.h"
#include "engine/core/Log.h"

/// Writes a line into the log at its first run, at a moment when developers may want to pause the game in a debugger
class UnloadAll : public Component
{
	void				OnFirstRun() override								{ Log::Info(GetPath(), " asks the debugger to pause"); }
};
COMPONENT(UnloadAll);
