#pragma once
#include "engine/core/Task.h"

/// The component on which nodes run their tasks, so that these go on when the graph's own object is switched off
class FlowUtilityBehavior final : public Component
{
public:
	static FlowUtilityBehavior *Get();										///< Made when it is first needed in a scene

private:
	STATIC_FIELD(Ref<FlowUtilityBehavior>, m_THIS);
};
