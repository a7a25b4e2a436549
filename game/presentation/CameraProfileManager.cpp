#include "game/presentation/CameraProfileManager.h"
#include <algorithm>

COMPONENT(CameraProfileManager, .m_Priority = -400);

bool CameraProfileManager::RegisterCameraType(Camera &inCamera, CameraType inType)
{
	m_Typed[int(inType)] = &inCamera;
	return RegisterCamera(&inCamera);
}

bool CameraProfileManager::RegisterCamera(Camera *inCamera)
{
	if (std::ranges::find(m_Cameras, inCamera) != m_Cameras.end()) return false;
	m_Cameras.push_back(inCamera);
	return true;
}

bool CameraProfileManager::UnRegisterCamera(Camera *inCamera) { return std::erase(m_Cameras, inCamera) > 0; }

void CameraProfileManager::OnEnabled()
{
	m_Cameras = m_Typed;
	ProfileManagerBase::OnEnabled();
}

void CameraProfileManager::OnDisabled()
{
	ProfileManagerBase::OnDisabled();
	for (Ref<Camera> &camera : m_Typed)
	{
		std::erase(m_Cameras, camera);
		camera = nullptr;
	}
}
