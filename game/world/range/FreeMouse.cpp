#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

/// The menu button lets go of the mouse and takes it again, where no menu does it
class FreeMouse : public Component
{
	void OnEnabled() override
	{
		ControllerManager::SafelyRegisterButtonStateChanged(ControllerManager::ButtonType::Menu, this, &FreeMouse::OnMenu, ELasts::WhileEnabled);
	}

	void OnMenu(const ControllerManager::ButtonStateInfo &inState)
	{
		if (inState.IsPressed() && PlayerStatus::m_Player) PlayerStatus::m_Player->SetLockCursor(!PlayerStatus::m_Player->LockCursor());
	}
};
COMPONENT(FreeMouse);
