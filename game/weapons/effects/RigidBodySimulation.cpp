#include "game/weapons/effects/RigidBodySimulation.h"
#include "engine/core/Clock.h"
#include "engine/physics/PhysicsWorld.h"

COMPONENT(RigidBodySimulation);

void RigidBodySimulation::OnCreated() { m_Gravity = PhysicsWorld::sGravity; }

void RigidBodySimulation::OnEnabled()
{
	ActualSpeed = { };
	m_TaskID.Start(this, Fall());
}

Task RigidBodySimulation::Fall()
{
	while (true)
	{
		co_await EndOfFrame();
		const float seconds = Clock::Delta();
		ActualSpeed += (m_Gravity - ActualSpeed * m_Dumping) * seconds;
		GetObject().SetPosition(GetObject().GetPosition() + ActualSpeed * seconds);
		GetObject().SetLocalRotation(GetObject().GetLocalRotation() * Quat::FromEuler(m_Torque * seconds));
	}
}
