#include "game/progression/modes/ArenaStatistics.h"
#include "engine/core/Clock.h"
#include "game/core/settings/DifficultyDefs.h"
#include "game/core/time/TimeManager.h"
#include "game/menus/ingame/InGameMenu.h"
#include "game/menus/ingame/PauseMenuBtnScript.h"
#include "game/progression/modes/ArenaManager.h"
#include "game/weapons/damage/BattleManager.h"

INTERFACE(ArenaStatistics);

static constexpr float cHealthPerPoint = 2.1f;
static constexpr double cComboWarning = 3;									// A combo flashes for this many seconds before it ends
static constexpr float cPanelStays = 2.5f;									// Real seconds for which the clock and the score stay after the run

static void HidePanel()
{
	TimeUpdater::ShowTime(false);
	TimeUpdater::ShowCombo("");
	TimeUpdater::ShowScore("");
	TimeUpdater::ShowZombieCounter(false);
}

void ArenaStatistics::OnCreated()
{
	PauseMenuBtnScript::OnGiveUpGame.Add(this, [this]()
	{
		CanPlay = false;
		// The pause menu is blocked at once, since a revival before the end of the run would make the run a success
		InGameMenu::BlockMenu(true);
	});
}

void ArenaStatistics::OnEnabled()
{
	BattleManager::OnDeath.Add(this, &ArenaStatistics::OnDeath, ELasts::WhileEnabled);
	StopTasks(this);
	StartTask(this, Run());
}

Task ArenaStatistics::Run()
{
	CanPlay = true;
	m_ComboMultiplier = 1;
	m_ComboTimer = 0;
	Score = 0;
	HidePanel();

	const Ref<ArenaManager> manager = &GetObject().Need<ArenaManager>();
	while (!manager->IsSpawning) co_await NextFrame();
	TimeUpdater::SetViewMode(GetViewMode());								// The HUD's mode is set only now, since the HUD may be created after this component
	ShowScore();
	StartTask(this, RunClockThenHidePanel());
	while (manager->IsSpawning)
	{
		UpdateCombo();
		co_await NextFrame();
	}
	SetEnabled(false);
}

Task ArenaStatistics::RunClockThenHidePanel()
{
	TimeUpdater::ShowTime(true);
	co_await RunClock();
	CanPlay = false;
	co_await TimeManager::WaitForSecondsWorldCompensated(cPanelStays);
	HidePanel();
}

void ArenaStatistics::UpdateCombo()
{
	if (m_ComboMultiplier == 1) return;
	if (Clock::Now() > m_ComboTimer)
	{
		m_ComboMultiplier = 1;
		ShowCombo();
	}
	else if (Clock::Now() > m_ComboTimer - cComboWarning && !TimeUpdater::isComboFlashing()) TimeUpdater::FlashCombo(1);
}

void ArenaStatistics::OnDeath(int, IBrain &inBrain)
{
	const bool extendsCombo = Clock::Now() <= m_ComboTimer;
	m_ComboMultiplier = extendsCombo? m_ComboMultiplier + 1 : 1;
	if (extendsCombo) ++Combos;
	m_ComboTimer = Clock::Now() + m_ComboDuration;
	Score += int(inBrain.GetMaxHP() / cHealthPerPoint * DifficultyDefs::m_CurrentMoneyMul) * m_ComboMultiplier;
	ShowCombo();
	ShowScore();
}

void ArenaStatistics::ShowScore() const
{
	TimeUpdater::ShowScore(Text("Score: [FEEFA4]", Score));
}

void ArenaStatistics::ShowCombo() const
{
	TimeUpdater::StopFlashCombo();
	TimeUpdater::ShowCombo(m_ComboMultiplier < 2? "" : Text("Combo: [FA4646]", m_ComboMultiplier, "x"));
}
