#pragma once
#include "engine/core/Task.h"

/// Signs the player in again when they come back to the game, if m_WasSignedIn is true
class GoogleReconnector : public Component
{
public:
	STATIC_FIELD(bool, m_WasSignedIn, false);								///< The game itself never sets this to true

private:
	void				OnCreated() override;
	void				OnPaused(bool inIsPaused);
	Task				Reconnect();

	TaskID				m_Check;
};
