#include "tools/pilot/MonkeyRun.h"
#include "engine/harness/Verbs.h"
#include "engine/input/Input.h"
#include "engine/widgets/UI.h"
#include "game/core/levels/LevelLoader.h"
#include "game/core/settings/DifficultyManager.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/progression/wallet/GoldWrapper.h"
#include "game/world/devices/InteractiveMiniGameKickDoor.h"
#include "tools/pilot/Pilot.h"

using View = InGameMenu::View;
using Senses::Now;

static constexpr double cLongestMonkeyTurn = 14, cLongestPilotTurn = 16;
static constexpr double cPatience = 120;									// Seconds that leaving a screen can take. A cut-scene may delay it
// After this number of interruptions, a step of the walkthrough gets more time at each try
static constexpr int cMostCutOffs = 4;
static constexpr int cMostFailures = 6;					// After this number of failed steps of the walkthrough, the level is restarted
static constexpr int32_t cGoldForRevivals = 1000;

MonkeyRun::MonkeyRun(Rehearsal &ioStage, Script inWalkthrough) :
	m_Stage(ioStage), m_Walkthrough(std::move(inWalkthrough)), m_Level(PlayerStatus::CurrentLevel), m_Options(GameSettings::Defaults())
{
	Pilot::Of(m_Stage).m_AfterFrame = [this]() { OnFrame(); };
	BeginAgain();
}

MonkeyRun::~MonkeyRun() { Pilot::Of(m_Stage).m_AfterFrame = nullptr; }

void MonkeyRun::OnFrame()
{
	m_Watch.Update();
	if (m_CutOffTime && Now() >= *m_CutOffTime) throw CutOff();
}

bool MonkeyRun::HasEnded() const { return !m_Body || InGameMenu::GetView() == View::Summary; }

// ---- Between the monkey's turns and the pilot's

void MonkeyRun::Press(const char *inKey)
{
	Input::Play::Hold(inKey, 1);
	m_Stage.Run(0.1);
	Input::Play::Hold(inKey, 0);
	m_Stage.Run(0.7);
}

/// Loads the level again if it was left, with the outfit that the player had at the start
void MonkeyRun::BeginAgain()
{
	if (!m_Stage.RunUntil(cPatience, []() { return !LevelLoader::IsWarping(); })) throw std::runtime_error("a warp never ends");
	if (!PlayerStatus::m_Player || PlayerStatus::CurrentLevel != m_Level) m_Stage.LoadAgain();
	if (!PlayerStatus::m_Player) throw std::runtime_error("there is no player");
	GoldWrapper::SaveGoldToCloud(cGoldForRevivals);
	m_Body = &PlayerStatus::m_Player->GetObject();
	m_NextStep = 0;
	m_NumCutOffs = m_NumFailures = 0;
	m_Stage.SkipOldLog();
}

static bool IsAtKickDoor() { return std::ranges::any_of(World::FindAll<InteractiveMiniGameKickDoor>(), &InteractiveMiniGameKickDoor::m_GameIsRunning); }

static bool IsBehindPauseMenu()												// True while options or a popup cover the pause menu
{
	Vec2 pixels;
	return !UI::GetScreenCenter("ExitGameBtn", pixels);
}

/// Closes menus, except for those after a death and for augmentations, which the pilot handles. Loads the level again if it was left
void MonkeyRun::ReturnToPlay()
{
	m_Stage.Run(0.1);
	for (const double end = Now() + cPatience; m_Body; )
	{
		const View view = InGameMenu::GetView();
		if (Now() > end) throw std::runtime_error(Text("the view ", ToName(view), " can't be left"));
		if (LevelLoader::IsWarping()) m_Stage.Frame();
		else if (view == View::Summary) m_Monkey.Play(1);
		else if (view == View::MiniGame || (view == View::Pause && (!PlayerStatus::m_IsDeath || IsBehindPauseMenu()))) Press("Escape");
		else if (view == View::None && IsAtKickDoor()) Press("Cancel");
		else return;
	}
	m_Stage.Print("The level begins again");
	BeginAgain();
}

/// Resets the options for aiming and the difficulty, since the pilot can't play with all values. Other options stay as the monkey has set them
void MonkeyRun::RestorePilotsOptions() const
{
	GameSettings::Defaults().m_AimSensitivity = m_Options.m_AimSensitivity;
	GameSettings::Defaults().m_InvertAim = m_Options.m_InvertAim;
	if (DifficultyManager::DifficultySettings() != m_Options.m_Difficulty) DifficultyManager::SetupDifficulty(m_Options.m_Difficulty);
	GameSettings::SaveSettings();
}

void MonkeyRun::RestartFromMenu()
{
	m_Stage.Print("The pilot restarts from the menu");
	for (const double end = Now() + cPatience; !HasEnded(); m_Stage.Run(0.5))
	{
		if (Now() > end) throw std::runtime_error("the level can't be restarted");
		if (InGameMenu::GetView() != View::Pause) Press("Escape");
		Vec2 pixels;
		// In an arena, a dead player can't restart, but can give up
		if (!UI::GetScreenCenter("RestartGameBtn", pixels) && !UI::GetScreenCenter("ExitGameBtn", pixels)) continue;
		Input::Play::SetTouch(1, pixels, true);
		m_Stage.Run(0.1);
		Input::Play::SetTouch(1, pixels, false);
	}
	ReturnToPlay();
}

// ---- Playing the walkthrough

MonkeyRun::EOutcome MonkeyRun::PlayStep()
{
	const ScriptStep &step = m_Walkthrough.m_Steps[m_NextStep];
	m_Stage.Print("> " + step.m_Text);
	EOutcome outcome = EOutcome::Done;
	try { step.m_Play(m_Stage); }
	catch (const CutOff &) { outcome = EOutcome::CutOff; }
	catch (const Rehearsal::Rewind &) { }
	catch (const std::exception &e)
	{
		outcome = EOutcome::Failed;
		m_Problem = Text(step.m_Place, ": ", step.m_Text, ": ", e.what());
		m_Stage.Print("The pilot skips " + m_Problem);
	}
	m_NumCutOffs = outcome == EOutcome::CutOff? m_NumCutOffs + 1 : 0;
	m_NumFailures += outcome == EOutcome::Failed;
	m_NextStep += outcome != EOutcome::CutOff;
	return outcome;
}

void MonkeyRun::PilotsTurn()
{
	const double end = Now() + m_Monkey.Roll(0, cLongestPilotTurn) * (m_NumCutOffs < cMostCutOffs? 1 : m_NumCutOffs);
	m_CutOffTime = end;
	while (Now() < end && !HasEnded() && m_NextStep < m_Walkthrough.m_Steps.size()) PlayStep();
	m_CutOffTime.reset();
	Input::Play::LetGo();
	if (m_NumFailures >= cMostFailures && !HasEnded()) RestartFromMenu();
}

void MonkeyRun::TakeTurns(double inMonkeySeconds)
{
	for (double left = inMonkeySeconds; left > 0; )
	{
		PilotsTurn();
		m_Stage.Print("The monkey takes over");
		left -= m_Monkey.Play(std::min(left, m_Monkey.Roll(0, cLongestMonkeyTurn)));
		ReturnToPlay();
		RestorePilotsOptions();
	}
}

bool MonkeyRun::PlayRest()
{
	while (!HasEnded() && m_NextStep < m_Walkthrough.m_Steps.size())
		if (PlayStep() == EOutcome::Failed) return HasEnded();
	return true;
}

void MonkeyRun::FinishLevel()
{
	m_Stage.Print("The pilot goes on alone");
	while (!PlayRest() && m_NumFailures < cMostFailures) { }				// A step of the walkthrough may fail because the monkey has completed it already
	// If all steps have worked, the level counts as finished, since some walkthroughs end before its summary
	const bool needsNoEnd = m_NumFailures == 0;
	if (InGameMenu::GetView() == View::Summary || (m_Body && needsNoEnd)) return;
	RestartFromMenu();
	if (!PlayRest()) throw std::runtime_error("the level can't be ended after a restart: " + m_Problem);
}

// ---- The verb "monkey"

static Play ReadMonkey(Words &ioWords)
{
	const double seconds = ioWords.TakeSeconds("for", -1);
	if (seconds < 0) throw std::runtime_error("\"for\" is missing");
	const std::string name = ioWords.TakeIf("along")? ioWords.Take("a walkthrough") : "";
	const Script walkthrough(name.empty()? "" : Script::Find(name), name);
	return [=](Rehearsal &ioStage)
	{
		MonkeyRun run(ioStage, walkthrough);
		run.TakeTurns(seconds);
		run.FinishLevel();
	};
}

static const bool sIsAdded = AddVerbs({ { "monkey", "monkey for SECONDS [along WALKTHROUGH]", &ReadMonkey } });
