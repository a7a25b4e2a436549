#include "engine/input/Input.h"
#include "engine/widgets/UI.h"
#include "engine/widgets/UIHit.h"
#include "game/core/levels/LevelLoader.h"
#include "game/core/saves/DataManager.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/menus/ingame/PauseMenuScript.h"
#include "game/player/PlayerStatus.h"
#include "game/world/minigames/BossMiniGame.h"
#include "game/world/minigames/HackingMiniGame.h"
#include "game/world/minigames/KeyPad.h"
#include "tools/pilot/Pilot.h"

using namespace Senses;
using EKey = PilotControls::EKey;
using View = InGameMenu::View;

static constexpr double cTimeForDeath = 60;									// Added to the order's limit

void Pilot::Touch(const Vec2 &inPixels)
{
	for (bool isDown : { true, false })
	{
		Input::Play::SetTouch(1, inPixels, isDown);
		Wait(0.1);
	}
}

bool Pilot::Click(std::string_view inWidget)
{
	Wait(PilotControls::cReactionTime);
	Vec2 pixels;
	if (!UI::GetScreenCenter(inWidget, pixels)) return false;
	Touch(pixels);
	return true;
}

void Pilot::HandleScreens()
{
	if (m_Body && PlayerStatus::m_IsDeath) HandleDeath();
	if (!m_Body || LevelLoader::IsWarping() || InGameMenu::GetView() == View::Summary) throw LevelEnded();
	if (BossMiniGame::M_THIS && BossMiniGame::M_THIS->m_SwipeSprite->IsLive()) DodgeBlow();
	if (InGameMenu::GetView() == View::Augmentation) Augment();
	if (InGameMenu::GetView() != View::MiniGame) return;
	if (HackingMiniGame *const screen = World::FindFirst<HackingMiniGame>()) Hack(*screen);
	else if (KeyPad *const pad = World::FindFirst<KeyPad>()) TypeCode(*pad);
}

/// He pays for a revival if he can. Otherwise he gives up an arena, and plays a mission again from its start
void Pilot::HandleDeath()
{
	m_Stage.Print("The pilot has died");
	m_Activity = "waiting for the menu after his death";
	m_Deadline += cTimeForDeath;
	while (m_Body && PlayerStatus::m_IsDeath && InGameMenu::GetView() != View::Summary)
	{
		if (InGameMenu::GetView() != View::Pause) RunFrame();
		else if (PauseMenuScript::CanRevive()) Click("ContinueGameBtn");
		else if (PauseMenuScript::IsArenaRun()) Click("ExitGameBtn");
		else if (m_NumRestarts == m_MostRestarts) Fail(Text("he has died once more after ", m_MostRestarts, " restarts"));
		else Click("RestartGameBtn");
	}
	if (m_Body) return;
	++m_NumRestarts;														// The level was loaded anew, in whichever frame
	throw Rehearsal::Rewind{ m_Stage.GetSceneStep() };
}

void Pilot::DodgeBlow()
{
	const Ref<UISwipedSprite> prompt = BossMiniGame::M_THIS->m_SwipeSprite;
	Wait(PilotControls::cReactionTime);
	const EKey sideways = prompt->m_AngleDeg > 0? EKey::Left : EKey::Right;
	for (; prompt && prompt->IsLive(); RunFrame()) m_Controls.Hold(prompt->m_AngleDeg == 0? EKey::Forward : sideways);
}

/// The first part of his body that can still be raised
void Pilot::Augment()
{
	m_Activity = "choosing an augmentation";
	Vec2 pixels;
	while (InGameMenu::GetView() == View::Augmentation && !UI::GetScreenCenter("ContinueAugBtn", pixels)) RunFrame();
	for (const char *part : { "ArmorAugUpgradeBtn", "HeadAugUpgradeBtn", "LegAugUpgradeBtn", "HandAugUpgradeBtn" })
		if (Click(part)) Click("ApplyBtn");
	while (InGameMenu::GetView() == View::Augmentation) Click("ContinueAugBtn");
}

void Pilot::Hack(HackingMiniGame &inScreen)
{
	static constexpr double cSearchTime = 0.6;								// To find a symbol among the keys
	m_Activity = "hacking";
	while (InGameMenu::GetView() == View::MiniGame && !Click("HackBtn")) { }
	while (InGameMenu::GetView() == View::MiniGame)
	{
		const SceneObject *const key = inScreen.GetWantedButton();
		Wait(cSearchTime);
		Vec2 pixels;
		if (key != nullptr && key == inScreen.GetWantedButton() && UIHit::FindCenter(*key, pixels)) Touch(pixels);
	}
}

void Pilot::TypeCode(KeyPad &inScreen)
{
	m_Activity = "typing the code";
	Wait(1);
	if (!inScreen.m_HackedNumber->IsLive()) Fail("the keypad shows no code: a terminal has to be hacked first");
	const std::string hint = inScreen.m_HackedNumber->m_Text;
	for (char digit : hint.substr(hint.rfind(']') + 1))
		if (!Click(std::string("Key") + digit)) Fail("a key of the keypad is out of reach");
	while (InGameMenu::GetView() == View::MiniGame) RunFrame();
}

/// One line since he left the armory, which tools/try-campaign reads
void Pilot::PrintMission() const
{
	const Tally &before = m_TallyBeforeMission;
	m_Stage.Print(Text("Played ", ToName(PlayerStatus::CurrentLevel), ": seconds ", int(m_Tally.m_Seconds - before.m_Seconds),
		", kills ", m_Tally.m_Kills - before.m_Kills, ", hits ", m_Tally.m_HitsTaken - before.m_HitsTaken, ", deaths ", m_Tally.m_Deaths - before.m_Deaths,
		", credits ", int(DataManager::m_MoneyAmount - m_CreditsBeforeMission)));
}

void Pilot::LeaveSummary()
{
	m_Activity = "waiting for the summary";
	while (InGameMenu::GetView() != View::Summary) RunFrame();
	PrintMission();
	m_Activity = "leaving the summary";
	while (InGameMenu::GetView() == View::Summary) Click("ContinueGameBtn");
}

void Pilot::Continue(double inSeconds)
{
	m_Deadline = Now() + inSeconds;
	if (IsInArmory()) LeaveArmory();
	else LeaveSummary();
	while (LevelLoader::IsWarping()) RunFrame();
	m_NumRestarts = 0;
}
