#pragma once
#include "engine/core/Task.h"

/// Switches an object off and on like a lamp that is about to fail
class FlickeringLamp : public Component
{
public:
	FIELD(Ref<SceneObject>, m_Shine);										///< Its light, and whatever glows with it
	FIELD(float, m_LongestRest, 5);											///< Seconds between two fits

private:
	void			OnEnabled() override						{ m_Flickering.Start(this, Flicker()); }
	void			OnDisabled() override						{ m_Flickering.Stop(); }
	Task			Flicker();

	TaskID			m_Flickering;
};
