#pragma once
#include "engine/core/Task.h"
#include "game/core/components/OneShotBehaviour.h"

/// Shakes the view and pushes the player around: all the time while it is enabled, or for m_ShakeDuration after a call of DoOneShot
class EarthQuake final : public OneShotBehaviour
{
public:
	FIELD(float, m_CameraForce, 0.1f);
	FIELD(float, m_MovementForce, 0.01f);									///< The largest push along each horizontal axis in one physics step
	FIELD(float, m_ShakeDuration, 2);										///< Seconds that the shaking lasts after a call of DoOneShot

	void				DoOneShot() override								{ Start(m_ShakeDuration); }

	static void			ShakeCamera(float inDuration, float inForce);
	static void			StopCamera();
	static Task			PushPlayer(float inDuration, float inForce);		///< The pushes fade during the last second

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;
	void				Start(float inDuration);
	Task				Shake(float inDuration);

	TaskID				m_TaskID;
};
