#pragma once
#include "game/presentation/CameraProfileBase.h"

/// While a menu is open, only the frozen picture and the HUD are drawn, and the world is not heard
class CameraGameMenu : public CameraProfileBase
{
private:
	enum class Shown { World, FrozenPicture };

	void				OnEnabled() override;
	void				Show(Shown inShown);
	Task				Enable();
	Task				Disable();
	void				Cancel()											{ Show(Shown::World); }
};
