#pragma once
#include "engine/core/Task.h"

/// The component on which nodes run their tasks, so that these go on when the graph's own object is switched off
class FlowUtilityBehavior final : public Component
{
public:
	static FlowUtilityBehavior *Get();										///< Creates one if the scene has none

private:
	void				OnEnabled() override								{ m_THIS = this; }
	void				OnDisabled() override								{ if (m_THIS == this) m_THIS = nullptr; }

	STATIC_FIELD(Ref<FlowUtilityBehavior>, m_THIS);
};
