#pragma once
#include "game/presentation/CameraProfileBase.h"

/// While a menu is open, draws only the frozen picture and the HUD, and silences the world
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
