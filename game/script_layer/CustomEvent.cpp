#include "game/script_layer/CustomEvent.h"
#include "engine/core/World.h"

void FlowAct_SendCustomEventToTarget::SendCustomEvent(std::string_view inEventName, const std::vector<Ref<SceneObject>> &inTarget, SceneObject *inEventSender, bool inToChildren)
{
	const CustomEvent event{ std::string(inEventName), { }, inEventSender };
	const std::vector<Ref<SceneObject>> targets = inTarget;					// Whoever hears it may change the list
	for (const Ref<SceneObject> &target : targets)
		if (target) World::SendValue(*target, "CustomEvent", event, inToChildren? EReach::AllBelow : EReach::Object, inToChildren? EReceiver::Optional : EReceiver::Required);
}
