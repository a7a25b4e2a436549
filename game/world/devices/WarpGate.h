#pragma once
#include "engine/picture/Camera.h"

/// The scene that is shown between two levels. It is added to the old level, whose cameras it switches off
class WarpGate : public Component
{
public:
	FIELD(Ref<Camera>, m_UIWarpGateCamera);

private:
	void				OnEnabled() override;
};
