#include "game/presentation/visibility/SharedObject.h"
#include "engine/core/Log.h"

static std::vector<std::weak_ptr<SharedObject>> sSharedObjects;

std::shared_ptr<SharedObject> SharedObject::GetObjectFor(Component &inObject, ESwitched inSwitched)
{
	std::erase_if(sSharedObjects, [](const std::weak_ptr<SharedObject> &inShared) { return inShared.expired(); });
	for (const std::weak_ptr<SharedObject> &known : sSharedObjects)
	{
		const std::shared_ptr<SharedObject> shared = known.lock();
		if (shared->GetObject() == &inObject && shared->m_Switched == inSwitched) return shared;
	}
	const auto shared = std::make_shared<SharedObject>(inObject, inSwitched);
	sSharedObjects.push_back(shared);
	Switch(inObject, inSwitched, false);
	return shared;
}

void SharedObject::Switch(Component &ioObject, ESwitched inSwitched, bool inIsOn)
{
	if (inSwitched == ESwitched::Component) ioObject.SetEnabled(inIsOn);
	else ioObject.GetObject().SetActive(inIsOn);
}

void SharedObject::AddRefCount()
{
	if (++m_Counter == 1 && m_Object) Switch(*m_Object, m_Switched, true);
}

void SharedObject::RemRefCount()
{
	if (m_Counter == 0) Log::Error("Invalid RefCounts!");
	else --m_Counter;
	if (m_Counter == 0 && m_Object) Switch(*m_Object, m_Switched, false);
}
