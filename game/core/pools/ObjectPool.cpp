#include "game/core/pools/ObjectPool.h"
#include "engine/core/Log.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/picture/Light.h"
#include "engine/picture/Renderer.h"
#include "game/core/pools/CopyLimit.h"

COMPONENT(PooledBehavior);

// ---- An instance

template <class List> static void EnableAll(const List &inList, bool inOn)
{
	for (const auto &one : inList)
		if (one) one->SetEnabled(inOn);
}

void PooledBehavior::EnableVisual(bool inOn)
{
	if (m_HandleRenderer)
		if (Renderer *const renderer = GetObject().Get<Renderer>()) renderer->SetEnabled(inOn);
	if (m_HandleLight)
		if (Light *const light = GetObject().Get<Light>()) light->SetEnabled(inOn);
}

void PooledBehavior::EnableObjects()
{
	EnableVisual(true);
	EnableRest();
}

void PooledBehavior::EnableRest()
{
	m_IsActive = true;														// Set before SetActive below: that may call OnCreated, which reads this value
	EnableAll(m_HandleCollisions, true);
	if (RigidBody *const body = m_HandleRigidbody? GetObject().Get<RigidBody>() : nullptr)
	{
		body->SetKinematic(false);
		body->SetVelocity({ });
		body->SetAngularVelocity({ });
	}
	EnableAll(m_HandleBehaviors, true);
	if (m_HandleWholeObject) GetObject().SetActive(true);
}

void PooledBehavior::DisableObjects()
{
	EnableAll(m_HandleBehaviors, false);
	if (RigidBody *const body = m_HandleRigidbody? GetObject().Get<RigidBody>() : nullptr) body->SetKinematic(true);
	EnableAll(m_HandleCollisions, false);
	EnableVisual(false);
	if (m_HandleWholeObject) GetObject().SetActive(false);
	m_IsActive = false;
}

void PooledBehavior::ReturnThisToPool() { if (m_Pool) m_Pool->Release(*this); }

void PooledBehaviorDelayed::EnableObjects()
{
	m_EnableObjectsTaskID.Stop();
	m_IsHidden = false;
	EnableRest();															// A bullet that is enabled here may hit something at once and call Hide
	if (!m_IsHidden) m_EnableObjectsTaskID.Start(this, ShowLater());		// The task starts last, since no task can start on an object that is still off
}

void PooledBehaviorDelayed::DisableObjects()
{
	m_EnableObjectsTaskID.Stop();
	PooledBehavior::DisableObjects();
}

void PooledBehaviorDelayed::Hide()
{
	m_IsHidden = true;
	m_EnableObjectsTaskID.Stop();
	EnableVisual(false);
}

Task PooledBehaviorDelayed::ShowLater()
{
	if (m_EnableVisualAfter > 0) co_await Seconds(m_EnableVisualAfter);
	EnableVisual(true);
	if (m_HandleRenderer) co_await OnVisualEnabled();
}

// ---- The pool

ObjectPool::ObjectPool(int inSize, SceneObject &inRoot, const Res<Template> &inTemplate)
	: m_Root(&inRoot), m_Template(inTemplate),
	m_Pool(LimitCopies(inSize, inRoot), [this]() { return Make(); }, Pooling::LoadingMode::Eager, Pooling::AccessMode::LIFO) { }

Ref<PooledBehavior> ObjectPool::Make()
{
	if (!m_Root || m_Template->GetObject().Get<PooledBehavior>() == nullptr) return { };
	PooledBehavior &made = World::Copy(*m_Template, m_Root.Get()).Need<PooledBehavior>();
	made.SetPool(this);
	made.m_IsStored = true;
	return &made;
}

PooledBehavior *ObjectPool::Take()
{
	Ref<PooledBehavior> taken = m_Pool.Acquire();
	while (!taken && m_Pool.GetNumFree() > 0) taken = m_Pool.Acquire();		// Stored instances may have been destroyed in the meantime
	if (!taken) taken = Make();
	if (taken) taken->m_IsStored = false;
	return taken.Get();
}

PooledBehavior *ObjectPool::Acquire(bool inActivate)
{
	PooledBehavior *const taken = Take();
	if (taken != nullptr && inActivate) taken->Activate();
	return taken;
}

PooledBehavior *ObjectPool::Acquire(const Vec3 &inPosition, const Quat &inRotation, bool inActivate)
{
	PooledBehavior *const taken = Take();
	if (taken == nullptr) return nullptr;
	taken->GetObject().SetPosition(inPosition);
	taken->GetObject().SetRotation(inRotation);
	if (inActivate) taken->Activate();
	return taken;
}

void ObjectPool::Release(PooledBehavior &ioInstance)
{
	if (std::exchange(ioInstance.m_IsStored, true)) return;					// If an instance were stored twice, two callers would get it
	ioInstance.DisableObjects();
	m_Pool.Release(&ioInstance);
}

void ObjectPool::Release(SceneObject &ioInstance)
{
	if (PooledBehavior *const instance = ioInstance.Get<PooledBehavior>()) Release(*instance);
	else Log::Error(ioInstance.GetPath(), ": invalid object to release");
}
