#include "engine/core/Life.h"
#include "engine/core/Log.h"

bool World::SendArgument(SceneObject &inTo, std::string_view inName, const Argument &inArgument, EReach inReach, EReceiver inReceiver)
{
	std::vector<Ref<Component>> receivers;
	auto add = [&](auto &&inSelf, const SceneObject &inObject) -> void
	{
		if (!inObject.IsActive()) return;
		for (Component *c : inObject.GetComponents())
			if (c->GetClass().FindOperation(inName) != nullptr) receivers.push_back(c);
		if (inReach == EReach::AllBelow)
			for (const SceneObject *child : inObject.GetChildren()) inSelf(inSelf, *child);
	};
	add(add, inTo);
	bool isTaken = false;
	for (const Ref<Component> &receiver : receivers)
	{
		Component *const c = receiver.Get();
		if (c == nullptr || !c->GetObject().IsActive()) continue;				// An earlier receiver may have switched this receiver's object off
		bool isKnown = true;													// False if the value has the wrong type. Stays true if the receiver throws
		Life::Guard(c, "message", [&]() { isKnown = c->GetClass().FindOperation(inName)->m_Call(*c, inArgument); });
		if (isKnown) isTaken = true;
		else Log::Error(c->GetPath(), ".", inName, " takes another kind of value than it was sent");
	}
	if (!isTaken && inReceiver == EReceiver::Required) Log::Error(inTo.GetPath(), ": nobody takes the message \"", inName, "\"");
	return isTaken;
}
