#include "game/script_layer/nodes/Flow_TriggersCustom.h"
#include "engine/physics/PhysicsWorld.h"

COMPONENT(Flow_TriggersCustom);

void Flow_TriggersCustom::OnEntered(const Contact &inContact)
{
	if (!IsLive() || !Physics::IsOn(m_LayerMask, inContact.GetOther())) return;
	if (std::ranges::count(m_Inside, Ref<Collider>(inContact.m_Other)) > 0) return;	// A collider that was switched off and on again is still in the list
	m_Inside.push_back(inContact.m_Other);
	if (!m_Watch.IsRunning()) m_Watch.Start(this, WatchForVanished());
	if (m_Budget.Spend()) OnEnterTrigger.Raise({ &inContact.GetOther() });
}

void Flow_TriggersCustom::OnLeft(const Contact &inContact)
{
	const auto found = std::ranges::find(m_Inside, Ref<Collider>(inContact.m_Other));
	if (found != m_Inside.end()) Leave(found - m_Inside.begin());
}

void Flow_TriggersCustom::Leave(size_t inIndex)
{
	const Ref<Collider> collider = m_Inside[inIndex];
	m_Inside.erase(m_Inside.begin() + inIndex);
	if (m_Budget.Spend()) OnExitTrigger.Raise({ collider? &collider->GetObject() : nullptr });
}

/// Physics reports nothing when a collider inside the zone is switched off. Without this, an enemy that died in a doorway would keep the door open for ever
Task Flow_TriggersCustom::WatchForVanished()
{
	while (!m_Inside.empty())
	{
		co_await NextFrame();
		const auto vanished = std::ranges::find_if(m_Inside, [](const Ref<Collider> &inCollider) { return !inCollider || !inCollider->IsLive(); });
		if (vanished != m_Inside.end()) Leave(vanished - m_Inside.begin());
	}
}
