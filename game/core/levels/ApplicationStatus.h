#pragma once
#include "engine/core/Component.h"

/// Lives for the whole run, and saves when it ends. Also when the player leaves: a phone may end the program then without a word
class ApplicationStatus : public Component
{
public:
	FIELD(bool, m_Started);													///< True from the first run on, except while the player is in another program

	static void			CreateIfMissing();
	void				DeleteAllData();

private:
	void				OnCreated() override;
	void				OnFirstRun() override								{ m_Started = true; }
	void				OnPaused(bool inIsPaused);
};
