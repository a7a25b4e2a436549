#pragma once
#include "game/menus/hud/GUIManager.h"
#include "game/presentation/CameraProfileManager.h"

/// Decides which cameras draw while its profile is active
class CameraProfileBase : public Component
{
public:
	virtual bool		ActivateProfile()									{ return CameraProfileManager::ActivateProfile(m_Profile); }
	virtual bool		DeactivateProfile()									{ return CameraProfileManager::DeactivateProfile(m_Profile); }

protected:
	using CameraType = CameraProfileManager::CameraType;
	using Cameras = std::vector<Ref<Camera>>;

	void				OnEnabled() override;
	void				OnDisabled() override;
	static Cameras		GetCameras(std::initializer_list<CameraType> inTypes);	///< In the order of inTypes; null for types without a camera

	Cameras				m_CamerasOn, m_CamerasOff;
	int					m_Priority = 0;
	std::shared_ptr<IProfile> m_Profile;									///< Made by the derived class before it is enabled
};

/// Switches some cameras on and others off while its profile is active
class CameraStandart : public CameraProfileBase
{
protected:
	void				OnEnabled() override;
	void				OnDisabled() override;
};

/// What the player sees in the game: every level has one
class CameraGameDefault : public CameraStandart
{
	void				OnEnabled() override;
	void				OnDisabled() override;
};

/// A cut-scene's camera instead of the player's. His controls are off meanwhile
class CameraCutScene : public CameraStandart
{
public:
	bool				ActivateProfile() override;
	bool				DeactivateProfile() override;
	void				EnableControls(bool inEnable);
	/// True while any instance holds the player's controls
	static bool			IsShown()											{ return m_Shown && m_Shown->IsLive(); }
	/// True meanwhile, and for a moment afterwards, in which he can look round
	static bool			ProtectsPlayer();

	static inline Event<void (bool inHasControls)> OnControlsEnabled;		///< For what shows the player a way

	FIELD(float, m_GraceTime, 2.5f);										///< Seconds of that moment

private:
	void				OnEnabled() override;
	void				HideBars();

	std::vector<GUIManager::AnchorType> m_HiddenGroups;						///< Of the HUD: those that were seen before
	STATIC_FIELD(Ref<CameraCutScene>, m_Shown);
	STATIC_FIELD(double, m_GraceEnd, 0);
};
