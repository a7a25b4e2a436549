#pragma once
#include "engine/core/SceneObject.h"

/// Moves its object with what it lies on or sticks to, which may belong to a lift. Physics carries bodies and characters; this is for all else
class Passenger final : public Component
{
public:
	void				Ride(SceneObject *inCarrier);						///< From now on. Null: it stays where it is
	void				RideOnFloor();										///< On what lies below it

private:
	void				OnLate() override;

	Ref<SceneObject>	m_Carrier;
	Pose				m_CarrierPose;										///< In the last frame
};
