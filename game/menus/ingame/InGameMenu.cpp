#include "game/menus/ingame/InGameMenu.h"

// STAND-IN: no view exists yet, so every request is refused

void InGameMenu::StartMiniGame(MiniGameBase::MiniGameType, IMiniGameDelegates::OnSuccessDelegate, IMiniGameDelegates::OnFailedDelegate inOnFailed,
	const std::string &)
{
	if (inOnFailed) inOnFailed();
}

void InGameMenu::StartAugmentationMenu(const Res<AudioClip> &, Callback, Callback inOnAugmentationCanceled)
{
	if (inOnAugmentationCanceled) inOnAugmentationCanceled();
}

void InGameMenu::StartStatistics(GameMode inMode, int inScore, int inCombos, float inScoreMultiplier)
{
	OnStatistics.Raise(inMode, inScore, inCombos, inScoreMultiplier);
}

void InGameMenu::BlockMenu(bool) { }
