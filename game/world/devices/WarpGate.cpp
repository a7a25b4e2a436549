#include "game/world/devices/WarpGate.h"

COMPONENT(WarpGate);

void WarpGate::OnEnabled()
{
	for (const Ref<Camera> &camera : std::vector<Ref<Camera>>(Camera::GetAll().begin(), Camera::GetAll().end()))
		if (camera && camera != m_UIWarpGateCamera) camera->GetObject().SetActive(false);
}
