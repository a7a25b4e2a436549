#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "game/core/saves/SaveKeeper.h"

/// Exists as long as the program runs. It restores lost progress at the start, repeats saves that have failed, and saves when the player changes to another
/// program, since a phone may then end the game without notice
class ApplicationStatus : public Component
{
public:
	FIELD(bool, m_Started);													///< True from the first run on, except while the player is in another program

	static void			CreateIfMissing();
	void				DeleteAllData();

private:
	void				OnCreated() override;
	void				OnFirstRun() override								{ m_Started = true; }
	void				OnFrame() override									{ SaveKeeper::PassTime(Clock::RealDelta()); }
	void				OnPaused(bool inIsPaused);
};
