#pragma once
#include "engine/sound/AudioSource.h"
#include "game/weapons/surfaces/Footsteps.h"

/// Lets the player hear an enemy's steps, so that a walking enemy doesn't come from behind in silence. The AudioSource on the same object plays them
class EnemyFootsteps final : public Component
{
public:
	FIELD(Footsteps::Clips, m_Clips);										///< Sounds of footsteps in rooms that have no such clips of their own
	FIELD(float, m_Pause, 0.2f);											///< Shortest time between the sounds of two steps, in seconds

private:
	void				OnCreated() override;
	void				OnStepped();

	Ref<AudioSource>	m_Source;
	double				m_NextStep = 0;
};
