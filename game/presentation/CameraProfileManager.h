#pragma once
#include "engine/picture/Camera.h"
#include "game/core/time/ProfileManagerBase.h"

/// The level's cameras by their kind, and which of them draw
class CameraProfileManager : public ProfileManagerBase<IProfile>
{
public:
	CLASS_ENUM(CameraType, Player, Weapon, HUD, BulletTime, Menu, CutScene)
	static constexpr int cNumTypes = 6;

	static bool			RegisterCameraType(Camera &inCamera, CameraType inType);	///< In place of an earlier one of this kind
	static bool			RegisterCamera(Camera *inCamera);					///< False when it was there
	static bool			UnRegisterCamera(Camera *inCamera);					///< True when it was there
	static void			SetHUDCameraReady(bool inReady)						{ m_HUDCameraReady = inReady; }

	static Camera *		Get(CameraType inType)								{ return m_Typed[int(inType)].Get(); }
	static Camera *		PlayerCamera()										{ return Get(CameraType::Player); }
	static Camera *		WeaponCamera()										{ return Get(CameraType::Weapon); }
	static Camera *		HUDCamera()											{ return Get(CameraType::HUD); }
	static Camera *		BulletTimeCamera()									{ return Get(CameraType::BulletTime); }
	static Camera *		MenuBackGroundCamera()								{ return Get(CameraType::Menu); }
	static Camera *		CutSceneCamera()									{ return Get(CameraType::CutScene); }
	static Camera *		HUDCameraReady()									{ return m_HUDCameraReady? HUDCamera() : nullptr; }	///< None until the HUD may be laid out

	STATIC_FIELD(std::vector<Ref<Camera>>, m_Cameras);						///< Under management

private:
	void				OnEnabled() override;
	void				OnDisabled() override;

	STATIC_FIELD(std::vector<Ref<Camera>>, m_Typed, std::vector<Ref<Camera>>(cNumTypes));
	STATIC_FIELD(bool, m_HUDCameraReady, false);
};
