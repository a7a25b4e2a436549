#include "game/menus/ingame/PauseMenuBtnScript.h"
#include "game/core/Common.h"
#include "game/core/levels/LevelLoader.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/menus/ingame/PauseMenuScript.h"
#include "game/menus/options/GameplayOptionsMenuScript.h"
#include "game/player/AutoRegeneration.h"
#include "game/player/PlayerIncomingDamage.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/progression/wallet/GoldWrapper.h"

COMPONENT(PauseMenuBtnScript, .m_Operations = { OPERATION(PauseMenuBtnScript, OnClick) });

static constexpr int cFramesBeforeRevival = 10;
static constexpr int32_t cAutoHealQuestion = 0;

void PauseMenuBtnScript::OnButton(const std::string &inName)
{
	if (inName == "ContinueGameBtn")		Continue();
	else if (inName == "RestartGameBtn")	Restart();
	else if (inName == "ExitGameBtn")		Exit();
	else if (inName == "OptionsBtn")		GoDeeper("OptionsMenu");
	else if (inName == "BuyAutohealBtn")	TryToBuyAutoHeal();
}

void PauseMenuBtnScript::Continue()
{
	if (m_Revival.IsRunning()) return;										// With a double click, the player would otherwise pay twice
	if (!PauseMenuScript::IsPlayerDead()) OnContinueGame.Raise();
	else if (PauseMenuScript::CanRevive()) m_Revival.Start(this, Revive());
}

Task PauseMenuBtnScript::Revive()
{
	for (int frame = 0; frame < cFramesBeforeRevival; ++frame) co_await NextFrame();
	if (GoldWrapper::TakeGold(GoldWrapper::REVIVE_COST)) PlayerStatus::m_Player->GetObject().Need<PlayerIncomingDamage>().Revive();
	OnContinueGame.Raise();
}

void PauseMenuBtnScript::Restart()
{
	OnRestartGame.Raise();
	InGameMenu::RestartLevel();
}

void PauseMenuBtnScript::Exit()
{
	if (PauseMenuScript::IsPlayerDead() && PauseMenuScript::IsArenaRun()) return OnGiveUpGame.Raise();
	// While another scene loads, the warp below would be ignored, but the menu would stay blocked
	if (LevelLoader::IsWarping()) return;
	OnExitGame.Raise();
	InGameMenu::BlockMenu(true);											// The level is fading out, so the menu mustn't open again
	LevelLoader::WarpInstant(LevelLoader::Levels::MainMenu);
}

// ---- Auto-heal. The pause menu hides the button that sells it, but another menu may show a button of the same name

void PauseMenuBtnScript::TryToBuyAutoHeal()
{
	if (AutoRegeneration::IsEnabled() || GoldWrapper::GetGoldAmount() < GoldWrapper::AUTOHEAL_COST) return;
	m_PopUp->OnPopupAnswered.Add(this, &PauseMenuBtnScript::OnPopupAnswered);
	m_PopUp->SetInfoText(Text("Would you like to buy the Auto-Healing upgrade?. It will cost you ", Common::Count(GoldWrapper::AUTOHEAL_COST, "gold bar"),
		"."));
	m_PopUp->SetType(PopupType::POPUP_INFO);
	m_PopUp->SetAnswerType(PopupAnswerType::POPUP_YESNO);
	m_PopUp->m_QuestionID = cAutoHealQuestion;
	m_PopUp->ShowPopupImmediately(true);
}

void PauseMenuBtnScript::OnPopupAnswered(PopupAnswerType inAnswer, int32_t inAnswerID)
{
	m_PopUp->OnPopupAnswered.Remove(this, &PauseMenuBtnScript::OnPopupAnswered);
	if (inAnswer == PopupAnswerType::POPUP_YES && inAnswerID == cAutoHealQuestion) BuyAutoHeal();
}

void PauseMenuBtnScript::BuyAutoHeal()
{
	if (!GoldWrapper::Buy(GoldWrapper::AUTOHEAL_COST, []() { AutoRegeneration::SetIsEnabled(true); })) return;
	if (m_Options) m_Options->SetupOptions();
	GetPanel().Need<PauseMenuScript>().ShowProperButtons();
}
