#pragma once
#include "engine/core/Task.h"

/// Nodes run their tasks on it, so that these go on when the graph's own object is switched off
class FlowUtilityBehavior final : public Component
{
public:
	static FlowUtilityBehavior *Get();										///< A scene without one gets one

private:
	void				OnEnabled() override								{ m_THIS = this; }
	void				OnDisabled() override								{ if (m_THIS == this) m_THIS = nullptr; }

	STATIC_FIELD(Ref<FlowUtilityBehavior>, m_THIS);
};
