#include "game/core/CustomEvent.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"

using Targets = std::vector<Ref<SceneObject>>;

static constexpr const char *cMessage = "CustomEvent";

static void Deliver(const CustomEvent &inEvent, SceneObject &inTarget, EReach inReach)
{
	World::SendValue(inTarget, cMessage, inEvent, inReach, inReach == EReach::Object? EReceiver::Required : EReceiver::Optional);
}

void FlowAct_SendBehaviorEventToTarget::SendMessage(EMessage inMessage, const Targets &inTarget, SceneObject &inSender, EReach inReach)
{
	const CustomEvent event{ ToName(inMessage), { }, &inSender };
	for (const Ref<SceneObject> &target : Targets(inTarget))				// Loops over a copy, because a receiver may change the list
	{
		if (target) Deliver(event, *target, inReach);
		else Log::Error("SendMessage - Target is NULL! (", inSender.GetName(), ")");
	}
}

void FlowAct_SendCustomEventToTarget::SendCustomEvent(std::string_view inEventName, const Targets &inTarget, SceneObject *inEventSender, bool inToChildren)
{
	const CustomEvent event{ std::string(inEventName), { }, inEventSender };
	for (const Ref<SceneObject> &target : Targets(inTarget))
		if (target) Deliver(event, *target, inToChildren? EReach::AllBelow : EReach::Object);
}

void FlowAct_SendCustomEventToTarget::SendCustomEvent(std::string_view inEventName, EGroup inGroup, SceneObject &inSender)
{
	const CustomEvent event{ std::string(inEventName), { }, &inSender };
	switch (inGroup)
	{
	case EGroup::Parents:
		for (SceneObject *object = &inSender; object != nullptr; object = object->GetParent()) World::SendValue(*object, cMessage, event);
		break;
	case EGroup::Children:
		Deliver(event, inSender, EReach::AllBelow);
		break;
	case EGroup::All:
		for (SceneObject *root : World::GetRoots()) Deliver(event, *root, EReach::AllBelow);
		break;
	}
}

void FlowAct_SendCustomEventObjectToTarget::SendCustomEvent(std::string_view inEventName, SceneObject *inEventValue, SceneObject *inTarget,
	SceneObject &inEventSender)
{
	if (inTarget != nullptr) Deliver({ std::string(inEventName), inEventValue, &inEventSender }, *inTarget, EReach::Object);
}
