#pragma once
#include "engine/sound/AudioSource.h"

/// Walks and looks around in first person, with keys, mouse or gamepad
class FirstPerson : public Component
{
public:
	FIELD(float, m_Speed, 4);												///< Metres a second
	FIELD(float, m_HighestLook, 85);										///< Degrees up and down
	FIELD(Ref<SceneObject>, m_Head);
	FIELD(Ref<AudioSource>, m_Feet);
	FIELD(std::vector<Res<AudioClip>>, m_StepSounds);
	FIELD(float, m_StepLength, 1.7f);

private:
	void			OnFirstRun() override;
	void			OnFrame() override;
	void			OnDisabled() override;
	void			Look();
	void			Walk();
	void			SoundSteps(float inWay);

	float			m_WayToStep = 0;
};
