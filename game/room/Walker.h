#pragma once
#include "engine/core/SceneObject.h"

/// Walks and looks around in first person, with keys, mouse or gamepad
class Walker : public Component
{
public:
	FIELD(float, m_Speed, 4);												///< Metres a second
	FIELD(float, m_HighestLook, 85);										///< Degrees up and down
	FIELD(Ref<SceneObject>, m_Head);

private:
	void			OnFirstRun() override;
	void			OnFrame() override;
	void			Look();
	void			Walk();
};
