#pragma once
#include "game/progression/modes/ArenaManager.h"

class RespawnerSurvive;
class SurviveStatistics;

/// The flow of a survival run: a countdown, then ever more enemies until the time is up. Beside it stand SurviveStatistics and RespawnerSurvive
class SurviveManager : public ArenaManager
{
public:
	struct TimeMessages
	{
		FIELD(float, m_Time);												///< Spoken when fewer seconds than these are left
		FIELD(std::string, m_Message);
		FIELD(bool, m_Played);
	};

	FIELD(float, m_SwitchProgileAfter, 30);									///< Seconds between two presets of the respawner
	FIELD(std::vector<TimeMessages>, m_TimeMessages);

	STATIC_FIELD(bool, IsSurviveRunning);									///< While a survival arena is loaded

private:
	void				OnCreated() override;
	void				OnDestroyed() override								{ IsSurviveRunning = false; }
	Task				Run() override;
	float				GetFailureMultiplier() const override;

	Task				CountDown();
	Task				Fight();
	Task				ActivatePresets();
	void				AnnounceTime();

	Ref<RespawnerSurvive> m_Respawner;
	Ref<SurviveStatistics> m_Statistics;
};
