#pragma once
#include "engine/core/Task.h"
#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/framework/PopupWindowScript.h"

class GameplayOptionsMenuScript;

/// The handler of each button of the pause menu. When it raises one of the events below, InGameMenu closes the menu
class PauseMenuBtnScript : public MenuBtnScript_BASE
{
public:
	static inline Event<void ()> OnContinueGame;							///< Raised when the player continues the game, and after a revival
	static inline Event<void ()> OnRestartGame;
	static inline Event<void ()> OnExitGame;
	static inline Event<void ()> OnGiveUpGame;							///< Raised when a dead player ends a run in an arena. The mode then shows its summary

	// ---- For the button that sells auto-heal
	FIELD(Ref<PopupWindowScript>, m_PopUp);
	FIELD(Ref<GameplayOptionsMenuScript>, m_Options);

private:
	void				OnButton(const std::string &inName) override;
	void				Continue();
	Task				Revive();
	void				Restart();
	void				Exit();
	void				TryToBuyAutoHeal();
	void				OnPopupAnswered(PopupAnswerType inAnswer, int32_t inAnswerID);
	void				BuyAutoHeal();

	TaskID				m_Revival;
};
