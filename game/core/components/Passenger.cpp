#include "game/core/components/Passenger.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"

COMPONENT(Passenger);

void Passenger::Ride(SceneObject *inCarrier)
{
	m_Carrier = inCarrier;
	if (inCarrier != nullptr) m_CarrierPose = inCarrier->GetPose();
}

void Passenger::RideOnFloor()
{
	// Metres: the ray's start above the object, and the ray's length. The ray is long because loot floats in the air
	static constexpr float cAbove = 0.3f, cReach = 2;
	RayHit floor;
	const bool isFound = PhysicsWorld::Ray(GetObject().GetPosition() + cUp * cAbove, -cUp, cReach, Physics::LayerMask::AllStaticObjects, floor);
	Ride(isFound? &floor.m_Collider->GetObject() : nullptr);
}

void Passenger::OnLate()
{
	if (!m_Carrier || m_Carrier->GetPose() == m_CarrierPose) return;
	const Pose place = m_CarrierPose.ToLocal(GetObject().GetPose());
	m_CarrierPose = m_Carrier->GetPose();
	GetObject().SetPose(m_CarrierPose * place);
}
