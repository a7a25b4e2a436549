#pragma once
#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "game/core/saves/SaveKeeper.h"

/// Lives for the whole run, and sees to it that progress reaches the disk. Also when the player leaves: a phone may end the program then without a word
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
