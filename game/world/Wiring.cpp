#include "game/world/Wiring.h"
#include "engine/core/World.h"
#include "engine/picture/Renderer.h"
#include "game/core/CustomEvent.h"

void SendBehaviourMessage(const Component &inSender, std::string_view inName, std::span<const Ref<SceneObject>> inTargets)
{
	const CustomEvent event{ std::string(inName), { }, &inSender.GetObject() };
	for (const Ref<SceneObject> &target : inTargets)
	{
		const bool isListening = target && target->IsActive();				// Zones send messages even while their level is being destroyed
		if (isListening) World::SendValue(*target, "CustomEvent", event, EReach::Object, EReceiver::Required);
	}
}

void HideOwnRenderer(const Component &inZone)
{
	if (Renderer *const renderer = inZone.GetObject().Get<Renderer>()) renderer->SetEnabled(false);
}
