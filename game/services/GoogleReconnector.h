#pragma once
#include "engine/core/Task.h"

/// Signs in again when the player comes back to the game
class GoogleReconnector : public Component
{
public:
	STATIC_FIELD(bool, m_WasSignedIn, false);								///< It signs in again only if this is true

private:
	void				OnCreated() override;
	void				OnPaused(bool inIsPaused);
	Task				Reconnect();

	TaskID				m_Check;
};
