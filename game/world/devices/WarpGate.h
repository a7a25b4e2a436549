#pragma once
#include "engine/picture/Camera.h"

/// What is seen between two levels. It is added to the old one, whose cameras it switches off
class WarpGate : public Component
{
public:
	FIELD(Ref<Camera>, m_UIWarpGateCamera);

private:
	void				OnEnabled() override;
};
