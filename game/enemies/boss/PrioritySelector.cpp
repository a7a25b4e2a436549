#include "game/enemies/boss/PrioritySelector.h"
#include "engine/core/Log.h"

bool PrioritySelector::RegisterObject(IPriorityObject *inPriorityObject)
{
	if (inPriorityObject == nullptr)
	{
		Log::Error("IPriorityObject is NULL!");
		return false;
	}
	if (std::ranges::find(m_PriorityObjects, inPriorityObject, &Data::m_PriorityObject) != m_PriorityObjects.end()) return false;

	const int priority = inPriorityObject->GetPriority();
	const auto place = std::ranges::upper_bound(m_PriorityObjects, priority, { }, &Data::m_Priority);
	m_PriorityObjects.insert(place, { priority, inPriorityObject, inPriorityObject->m_Life });
	return true;
}

bool PrioritySelector::UnregisterObject(IPriorityObject *inPriorityObject)
{
	return std::erase_if(m_PriorityObjects, [inPriorityObject](const Data &inData) { return inData.m_PriorityObject == inPriorityObject; }) > 0;
}

void PrioritySelector::Process()
{
	std::erase_if(m_PriorityObjects, [](const Data &inData) { return inData.m_Life.expired(); });
	IPriorityObject *candidate = nullptr, *running = nullptr;
	for (const Data &data : m_PriorityObjects)
	{
		const bool isRunning = data.m_PriorityObject->IsRunning();
		const bool wantsToRun = data.m_PriorityObject->WantToRun();
		if (candidate == nullptr && (isRunning || wantsToRun)) candidate = data.m_PriorityObject;
		if (!isRunning) continue;
		running = data.m_PriorityObject;
		break;
	}
	if (candidate == running) return;

	if (running != nullptr)
	{
		if (!running->CanInterrupt()) return;
		running->Interrupt();
		if (running->IsRunning()) Log::Error("Priority Failed to stop: ", running->GetDescription());
	}
	candidate->Run();
	if (!candidate->IsRunning()) Log::Error("Priority Failed to run: ", candidate->GetDescription());
}
