#pragma once
#include "engine/core/Task.h"
#include "engine/platform/Platform.h"

/// Reports to the analytics service that the game is in use: at the start, and whenever the player returns to the game
class FacebookAnalyticsIntegration : public Component
{
public:
	/// If inParameter is empty, inValue isn't sent either
	void				LogEvent(const std::string &inTitle, const std::string &inParameter, const std::string &inValue);

private:
	void				OnCreated() override;
	void				OnFirstRun() override;
	void				OnPaused(bool inIsPaused);
	Task				Activate();

	NativeRef			m_Client;											///< Null on a device without this service
};
