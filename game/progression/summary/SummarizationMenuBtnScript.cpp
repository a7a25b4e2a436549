#include "game/core/levels/LevelLoader.h"
#include "game/core/saves/DataManager.h"
#include "game/menus/framework/MenuBtnScript_BASE.h"
#include "game/menus/framework/MenuConfig.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/services/GameCenterManager.h"

/// The handler of each button of the summary
class SummarizationMenuBtnScript : public MenuBtnScript_BASE
{
	void				OnButton(const std::string &inName) override;
};

COMPONENT(SummarizationMenuBtnScript, .m_Operations = { OPERATION(SummarizationMenuBtnScript, OnClick) });

using Levels = LevelLoaderData::Levels;

static bool IsArena(Levels inLevel) { return MenuConfig::IsGameLevelSurvival(inLevel) || MenuConfig::IsGameLevelBiohazard(inLevel); }

static void LeadOn(Levels inFinished)
{
	if (MenuConfig::IsGameLevelSurvival(inFinished)) DataManager::m_ActionMenuID = MenuID::SURVIVAL_MENU;
	if (IsArena(inFinished) || MenuConfig::IsGameLevelDaily(inFinished)) LevelLoader::Warp(Levels::MainMenu);
	else if (DataManager::m_NextLevel == Levels::Congratulations) LevelLoader::WarpInstant(Levels::Congratulations);
	else LevelLoader::WarpThruShopMenu(DataManager::m_NextLevel);
}

static void ShowGamesService(Levels inFinished)
{
	if (IsArena(inFinished)) GameCenterManager::ShowLeaderboards();
	else GameCenterManager::ShowAchievements();
}

void SummarizationMenuBtnScript::OnButton(const std::string &inName)
{
	if (LevelLoader::IsWarping()) return;									// The screen is already fading out
	if (inName == "ContinueGameBtn")		LeadOn(PlayerStatus::CurrentLevel);
	else if (inName == "RestartBtn")		InGameMenu::RestartLevel();
	else if (inName == "LeaderboardsBtn")	ShowGamesService(PlayerStatus::CurrentLevel);
}
