#include "game/presentation/CameraProfileManager.h"

static constexpr int cFramesToWait = 5;

/// Tells CameraProfileManager what the camera on the same object is for, such as the HUD
class CameraIdentifikator : public Component
{
public:
	using CameraType = CameraProfileManager::CameraType;
	FIELD(CameraType, m_CameraType, CameraType::Player);

private:
	void			OnCreated() override		{ CameraProfileManager::RegisterCameraType(GetObject().Need<Camera>(), m_CameraType); }
	void			OnFirstRun() override		{ if (m_CameraType == CameraType::HUD) StartTask(this, GetReady()); }
	void			OnDestroyed() override		{ if (m_CameraType == CameraType::HUD) CameraProfileManager::SetHUDCameraReady(false); }
	Task			GetReady();
};
COMPONENT(CameraIdentifikator);

Task CameraIdentifikator::GetReady()
{
	for (int frame = 0; frame < cFramesToWait; ++frame) co_await NextFrame();
	CameraProfileManager::SetHUDCameraReady(true);
}
