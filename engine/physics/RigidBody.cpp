#include "engine/physics/Solver.h"
#include "engine/core/Clock.h"

COMPONENT(RigidBody, .m_Priority = -1001);									// Created before the colliders that are its parts

void RigidBody::OnCreated() { Solver::Get().Add(*this); }
void RigidBody::OnEnabled() { Solver::Get().Switch(*this, true); }
void RigidBody::OnDisabled() { Solver::Get().Switch(*this, false); }
void RigidBody::OnDestroyed() { Solver::Get().Remove(*this); }
void RigidBody::Refresh() { if (m_State != nullptr) Solver::Get().Refresh(*this); }

void RigidBody::SetKinematic(bool inIsKinematic)
{
	if (m_IsKinematic == inIsKinematic) return;
	m_IsKinematic = inIsKinematic;
	if (m_State == nullptr) return;
	if (inIsKinematic) Solver::Get().Stop(*m_State);
	Refresh();
}

// ---- Velocities. If they are set before the first OnEnabled, the body starts with them

static bool IsFinite(const Vec3 &inV) { return std::isfinite(inV.x + inV.y + inV.z); }

Vec3 RigidBody::GetVelocity() const
{
	if (m_State == nullptr) return { };
	const btRigidBody *const object = Solver::Get().GetMoving(*this);
	return FromBullet(object != nullptr? object->getLinearVelocity() : m_State->m_Velocity);
}

void RigidBody::SetVelocity(const Vec3 &inVelocity)
{
	if (m_State == nullptr || m_IsKinematic || !IsFinite(inVelocity)) return;
	btRigidBody *const object = Solver::Get().GetMoving(*this);
	m_State->m_Velocity = ToBullet(inVelocity);
	if (object == nullptr) return;
	object->setLinearVelocity(m_State->m_Velocity);
	object->activate(true);
}

Vec3 RigidBody::GetAngularVelocity() const
{
	if (m_State == nullptr) return { };
	const btRigidBody *const object = Solver::Get().GetMoving(*this);
	return FromBullet(object != nullptr? object->getAngularVelocity() : m_State->m_Spin) * ToDegrees(1);
}

void RigidBody::SetAngularVelocity(const Vec3 &inVelocity)
{
	if (m_State == nullptr || m_IsKinematic || !IsFinite(inVelocity)) return;
	btRigidBody *const object = Solver::Get().GetMoving(*this);
	m_State->m_Spin = ToBullet(inVelocity * ToRadians(1));
	if (object == nullptr) return;
	object->setAngularVelocity(m_State->m_Spin);
	object->activate(true);
}

void RigidBody::AddImpulse(const Vec3 &inImpulse) { if (m_State != nullptr) AddVelocity(inImpulse / m_State->GetMass()); }

void RigidBody::AddImpulse(const Vec3 &inImpulse, const Vec3 &inAt)
{
	btRigidBody *const object = m_State != nullptr? Solver::Get().GetMoving(*this) : nullptr;
	if (object == nullptr || !IsFinite(inImpulse) || !IsFinite(inAt)) return;
	object->activate(true);
	object->applyImpulse(ToBullet(inImpulse), ToBullet(inAt) - object->getWorldTransform().getOrigin());
}

void RigidBody::AddForce(const Vec3 &inForce, const Vec3 &inAt) { AddImpulse(inForce * float(Clock::PhysicsStep()), inAt); }

bool RigidBody::IsAsleep() const
{
	const btRigidBody *const object = m_State != nullptr? Solver::Get().GetMoving(*this) : nullptr;
	return object == nullptr || !object->isActive();
}
