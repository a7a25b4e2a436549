#include "game/script_layer/nodes/FlowUtilityBehavior.h"
#include "engine/core/World.h"

COMPONENT(FlowUtilityBehavior);

FlowUtilityBehavior *FlowUtilityBehavior::Get()
{
	if (!m_THIS) m_THIS = &World::Create("!FlowUtility").Add<FlowUtilityBehavior>();
	return m_THIS.Get();
}
