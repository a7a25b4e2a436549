#include "game/enemies/spawning/EmitterBase.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/physics/RigidBody.h"
#include "engine/picture/Renderer.h"
#include "game/core/pools/CopyLimit.h"
#include <span>

INTERFACE(EmitterBase);
COMPONENT(Emitter, .m_Operations = { OPERATION(EmitterBase, DoOneShot) });

void HideMarker(const Component &inSpawner)
{
	if (Renderer *const marker = inSpawner.GetObject().Get<Renderer>()) marker->SetEnabled(false);
}

void EmitterBase::OnCreated()
{
	HideMarker(*this);
	if (!m_ObjectsToEmit.empty()) return;
	SetEnabled(false);
	throw std::runtime_error(Text("[", GetObject().GetName(), "]: Emitter object is NULL!"));
}

void EmitterBase::OnEnabled()
{
	static constexpr float cFirstDelay = 0.3f;
	m_Timer = cFirstDelay;
}

void EmitterBase::OnFrame()
{
	DropExpired();
	m_Timer -= Clock::Delta();
	if (m_Timer > 0 || IsHeldBack()) return;
	m_Timer = m_Frequency;
	DoOneShot();
}

void EmitterBase::OnDestroyed()
{
	for (const Ref<SceneObject> &object : GetEmittedObjects()) World::Destroy(*object);
}

bool EmitterBase::IsUsedUp() const { return m_ObjectsToEmit.empty() || (m_MaxEmitted > 0 && float(EmittedObjectsCount) >= m_MaxEmitted); }

bool EmitterBase::CanEmit() const { return !IsUsedUp() && (m_ForceDestroyObject || float(m_EmittedObjects.size()) < m_MaxAtOnce); }

SceneObject &EmitterBase::TakeObject() { return World::Copy(*Random::Pick(m_ObjectsToEmit), GetObject().GetPosition(), GetObject().GetRotation()); }

void EmitterBase::DoOneShot()
{
	if (!CanEmit()) return;
	SceneObject &object = TakeObject();
	m_EmittedObjects.push_back({ &object, m_LifeTime > 0? Clock::Now() + m_LifeTime : INFINITY });
	++EmittedObjectsCount;
	if (!m_ExpiryTask.IsRunning() && GetObject().IsActive()) m_ExpiryTask.Start(this, DropExpiredWhileDisabled());
	OnObjectSpawned(object);
}

std::vector<Ref<SceneObject>> EmitterBase::GetEmittedObjects() const
{
	std::vector<Ref<SceneObject>> objects;
	for (const SObjectInfo &info : m_EmittedObjects)
		if (info.m_Object) objects.push_back(info.m_Object);
	return objects;
}

void EmitterBase::DropExpired()
{
	std::erase_if(m_EmittedObjects, [](const SObjectInfo &inInfo) { return !inInfo.m_Object; });

	const int numTooMany = m_MaxAtOnce != 0? int(m_EmittedObjects.size()) - int(std::ceil(m_MaxAtOnce)) : 0;
	for (int i = 0; i < numTooMany && i < int(m_EmittedObjects.size()); ++i) m_EmittedObjects[i].m_EndTime = 0;

	auto isOver = [](const SObjectInfo &inInfo) { return Clock::Now() >= inInfo.m_EndTime; };
	for (const SObjectInfo &info : m_EmittedObjects)
		if (isOver(info)) World::Destroy(*info.m_Object);
	std::erase_if(m_EmittedObjects, isOver);
}

Task EmitterBase::DropExpiredWhileDisabled()
{
	while (!m_EmittedObjects.empty())
	{
		co_await Seconds(2);
		DropExpired();
	}
}

// ---- Emitter

static Vec3 Spread(const Vec3 &inWidth) { return inWidth * Vec3{ Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f), Random::Range(-0.5f, 0.5f) }; }

void Emitter::OnObjectSpawned(SceneObject &ioObject)
{
	RigidBody *const body = ioObject.Get<RigidBody>();
	if (body == nullptr) return;
	body->AddVelocity(m_ForceDirection + Spread(m_RandomizeDirection));
	body->AddAngularVelocity((m_ForceRotation + Spread(m_RandomizeRotation)) * ToDegrees(1));
}

// ---- EmitterBaseCached

void EmitterBaseCached::OnCreated()
{
	EmitterBase::OnCreated();
	if (m_MaxEmitted <= 0)
	{
		Log::Error(GetPath(), " Fatal Error - MaxEmitted has to be > 0!");
		return SetEnabled(false);
	}

	m_MaxEmitted = LimitCopies(m_MaxEmitted, GetObject());
	for (int i = 0; float(i) < m_MaxEmitted; ++i)
	{
		SceneObject &copy = World::Copy(*Random::Pick(m_ObjectsToEmit), CACHING_POSITION);
		OnObjectInstantiated(copy);
		copy.SetActive(false);
		copy.SetPosition(GetObject().GetPosition());
		copy.SetRotation(GetObject().GetRotation());
		m_Prepared.emplace_back(&copy);
	}
}

void EmitterBaseCached::OnDestroyed()
{
	EmitterBase::OnDestroyed();
	for (const Ref<SceneObject> &copy : std::span(m_Prepared).subspan(m_NextPrepared))
		if (copy) World::Destroy(*copy);
}

SceneObject &EmitterBaseCached::TakeObject()
{
	while (m_NextPrepared < m_Prepared.size())
		if (SceneObject *const copy = m_Prepared[m_NextPrepared++].Get())
		{
			copy->SetActive(true);
			return *copy;
		}

	SceneObject &copy = EmitterBase::TakeObject();
	OnObjectInstantiated(copy);
	return copy;
}
