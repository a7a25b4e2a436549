#include "game/world/triggers/TriggerSensor.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/core/Physics.h"
#include "game/world/Wiring.h"
#include "game/world/triggers/TriggerTargets.h"

COMPONENT(TriggerSensor, .m_Operations = { OPERATION(TriggerSensor, DoOneShot) });

static constexpr float cFullFrom = 1.2f;									// Factor on the result of GetSpeed, so that it reaches 1 already near the centre

void TriggerSensor::OnCreated()
{
	for (const std::string &error : FindIgnoredLists()) Log::Error(error);
	HideOwnRenderer(*this);
	const Collider *const volume = GetObject().Get<Collider>();
	if (volume == nullptr)
	{
		SetEnabled(false);
		throw std::runtime_error(Text("[", GetObject().GetName(), "]: Has NO collider!"));
	}
	const Vec3 halfSize = volume->GetBounds().GetExtents();
	m_MaxDist = std::max({ halfSize.x, halfSize.y, halfSize.z });
}

std::vector<std::string> TriggerSensor::FindIgnoredLists() const
{
	using enum Regime;
	if (m_Type == None) return { };											// Other objects fire a zone of this type, which may then use any list
	const struct { bool m_IsEmpty; const char *m_Name; std::vector<Regime> m_TakenBy; } lists[] =
	{
		{ m_EmitterHolder.m_Emitters.empty(),	"Emitters",			{ OnOff, OneShot, On } },
		{ m_MusicChangers.empty(),				"MusicChangers",	{ OneShot } },			// Music changers act only when they are fired
		{ m_Audio.empty(),						"Audio",			{ OnOff, OneShot } },
		{ m_Lights.empty(),						"Lights",			{ OnOff, Speed } },
		{ m_Animation.empty(),					"Animation",		{ OnOff, Direction, OneShot, Speed } },
		{ m_Particle.empty(),					"Particle",			{ OneShot } },
		{ m_ParticleSystem.empty(),				"ParticleSystem",	{ OnOff, OneShot } },
		{ m_Others.empty(),						"Others",			{ OnOff, OneShot } },
		{ m_FlowObjects.empty(),				"FlowObjects",		{ OnOff, OneShot, On, Off } },
	};
	std::vector<std::string> errors;
	for (const auto &list : lists)
		if (!list.m_IsEmpty && std::ranges::count(list.m_TakenBy, m_Type) == 0)
			errors.push_back(Text("[", GetObject().GetName(), "]: Trigger Type: [", ToName(m_Type), "] error - has ", list.m_Name, "!"));
	return errors;
}

void TriggerSensor::OnEnabled()
{
	m_BigOne = std::make_shared<TriggerTargets>(*this);
	m_IsRunning = false;
	m_BigOne->DeactivateAll(m_Type);
}

void TriggerSensor::OnFirstRun()
{
	m_IsRunning = false;
	m_BigOne->DeactivateAll(m_Type);
}

void TriggerSensor::OnFrame()
{
	// Physics doesn't report that an object leaves when the object is destroyed or switched off inside the zone
	std::erase_if(m_WhatIsInside, [](const Ref<Collider> &inOne) { return !inOne || !inOne->IsLive(); });

	const bool isWanted = m_WhatIsInside.empty() == m_IsOnAtStart;
	if (isWanted && !m_IsRunning)
	{
		m_IsRunning = m_Type != Regime::Speed;								// With Regime::Speed, the speed is sent in each frame
		m_BigOne->ActiveteAll(m_Type);
	}
	else if (!isWanted && m_IsRunning)
	{
		m_IsRunning = false;
		m_BigOne->DeactivateAll(m_Type);
	}
	if (m_TriggerCount <= 0) RemoveSelf();
}

void TriggerSensor::OnDisabled()
{
	// Objects that are still inside when the zone is switched on again count as entering
	if (!GetObject().IsActive()) m_WhatIsInside.clear();
	const std::shared_ptr<TriggerTargets> targets = std::move(m_BigOne);
	if (m_IsOnAtStart) targets->ActiveteAll(m_Type);
	else targets->DeactivateAll(m_Type);
}

void TriggerSensor::OnEntered(const Contact &inContact)
{
	if (Physics::IsOn(m_LayerMask, inContact.GetOther())) m_WhatIsInside.emplace_back(inContact.m_Other);
}

void TriggerSensor::OnLeft(const Contact &inContact)
{
	if (!Physics::IsOn(m_LayerMask, inContact.GetOther())) return;
	const auto found = std::ranges::find(m_WhatIsInside, inContact.m_Other, &Ref<Collider>::Get);
	if (found != m_WhatIsInside.end()) m_WhatIsInside.erase(found);
	--m_TriggerCount;
}

void TriggerSensor::RemoveSelf()
{
	if (RigidBody *const body = GetObject().Get<RigidBody>()) World::Destroy(*body);
	if (Collider *const volume = GetObject().Get<Collider>()) World::Destroy(*volume);
	World::Destroy(*this);
}

void TriggerSensor::DoOneShot()
{
	if (m_BigOne != nullptr) m_BigOne->ActiveteAll(Regime::OneShot);
}

float TriggerSensor::GetSpeed() const
{
	float nearest = m_MaxDist;
	for (const Ref<Collider> &one : m_WhatIsInside)
		if (one) nearest = std::min(nearest, GetDistance(one->GetObject().GetPosition(), GetObject().GetPosition()));
	if (nearest >= m_MaxDist) return 0;
	const float part = nearest / m_MaxDist;
	return Clamp01((1 - part * part) * cFullFrom);
}
