#pragma once
#include "engine/harness/Script.h"
#include "game/core/levels/LevelLoaderData.h"
#include "game/core/settings/GameSettings.h"
#include "tools/pilot/Monkey.h"
#include "tools/pilot/StrayWatch.h"

/// The monkey and the pilot take turns in a level (docs/testing.md). The pilot follows a walkthrough, so the monkey gets into every room,
/// and is cut off at any moment, so the monkey also gets into lifts, minigames and cut-scenes
class MonkeyRun
{
public:
						MonkeyRun(Rehearsal &ioStage, Script inWalkthrough);
						~MonkeyRun();

	void				TakeTurns(double inMonkeySeconds);
	void				FinishLevel();										///< From where he stands, else after a restart. Throws when neither works

private:
	enum class EOutcome : uint8_t { Done, CutOff, Failed };
	struct CutOff { };

	void				OnFrame();
	void				PilotsTurn();
	EOutcome			PlayStep();
	bool				PlayRest();											///< False when a step fails before the level's end
	bool				HasEnded() const;
	void				Press(const char *inKey);
	void				ReturnToPlay();
	void				RestorePilotsOptions() const;
	void				RestartFromMenu();
	void				BeginAgain();

	Rehearsal &			m_Stage;
	Script				m_Walkthrough;
	Monkey				m_Monkey{ m_Stage };
	StrayWatch			m_Watch;
	LevelLoaderData::Levels m_Level;
	GameSettings::Settings::Defaults m_Options;								///< As they were at the start
	Ref<SceneObject>	m_Body;												///< The player; gone once the level is restarted or left
	size_t				m_NextStep = 0;
	int					m_NumCutOffs = 0;									///< Of the next step
	int					m_NumFailures = 0;									///< Since the level began
	std::optional<double> m_CutOffTime;
	std::string			m_Problem;											///< Of the step that failed last
};
