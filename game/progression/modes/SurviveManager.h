#pragma once
#include "game/progression/modes/ArenaManager.h"

class RespawnerSurvive;
class SurviveStatistics;

/// The flow of a survival run: a countdown, then more and more enemies until the time is up. SurviveStatistics and RespawnerSurvive are on the same object
class SurviveManager : public ArenaManager
{
public:
	struct TimeMessages
	{
		FIELD(float, m_Time);												///< The line is spoken when fewer seconds than this are left
		FIELD(std::string, m_Message);
		FIELD(bool, m_Played);
	};

	FIELD(float, m_SwitchProgileAfter, 30);									///< Seconds between two presets of the respawner
	FIELD(std::vector<TimeMessages>, m_TimeMessages);

	STATIC_FIELD(bool, IsSurviveRunning);									///< True while a survival arena is loaded

private:
	void				OnCreated() override;
	void				OnDestroyed() override								{ IsSurviveRunning = false; }
	Task				Run() override;
	GameMode			GetMode() const override							{ return GameMode::SURVIVAL; }
	float				GetFailureMultiplier() const override;

	Task				CountDown();
	Task				Fight();
	Task				ActivatePresets();
	void				AnnounceTime();

	Ref<RespawnerSurvive> m_Respawner;
	Ref<SurviveStatistics> m_Statistics;
};
