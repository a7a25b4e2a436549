#pragma once
#include "engine/harness/Script.h"
#include "game/core/levels/LevelLoaderData.h"
#include "game/core/settings/GameSettings.h"
#include "tools/pilot/Monkey.h"
#include "tools/pilot/StrayWatch.h"

/// Lets the monkey and the pilot play a level in turns (docs/testing.md). The pilot follows a walkthrough, which brings the monkey through the whole level. The
/// pilot is interrupted at any moment, so that the monkey also gets into lifts, minigames and cut-scenes
class MonkeyRun
{
public:
						MonkeyRun(Rehearsal &ioStage, Script inWalkthrough);
						~MonkeyRun();

	void				TakeTurns(double inMonkeySeconds);
	void				FinishLevel();						///< Completes the level from the present place, or else after a restart. Throws when neither works

private:
	enum class EOutcome : uint8_t { Done, CutOff, Failed };
	struct CutOff { };

	void				OnFrame();
	void				PilotsTurn();
	EOutcome			PlayStep();
	bool				PlayRest();											///< Returns false when a step of the walkthrough fails before the level's end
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
	GameSettings::Settings::Defaults m_Options;								///< The game's options before the monkey changed them
	Ref<SceneObject>	m_Body;												///< The player's object. It is destroyed when the level is restarted or left
	size_t				m_NextStep = 0;
	int					m_NumCutOffs = 0;									///< Number of times in a row that the walkthrough's next step was interrupted
	int					m_NumFailures = 0;									///< Failed steps since the level began
	std::optional<double> m_CutOffTime;
	std::string			m_Problem;											///< The error of the last failed step
};
