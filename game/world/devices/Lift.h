#pragma once
#include "engine/sound/AudioSource.h"
#include "engine/tween/Tween.h"

/// Carries up whoever steps into the trigger volume on its object, waits there, and comes back
class Lift : public Component
{
public:
	FIELD(Vec3, m_Way, 0, 3, 0);
	FIELD(float, m_Duration, 3);											///< Of one way
	FIELD(float, m_StartsAfter, 0.7f);
	FIELD(float, m_WaitsFor, 4);											///< Up there
	FIELD(Ref<AudioSource>, m_Motor);
	FIELD(bool, m_IsUp, false);

private:
	void			OnCreated() override;
	void			OnEntered(const Contact &inContact) override;
	Task			GoUpAndDown();
	Task			GoTo(Vec3 inPlace);

	TaskID			m_Ride;
	Vec3			m_Below;
};
