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
	static constexpr double cPatienceAtEnd = 5;								///< Seconds to wait for a store that another program holds: no later save follows

	void				OnCreated() override;
	void				OnFirstRun() override								{ m_Started = true; }
	void				OnPaused(bool inIsPaused);
};
