#pragma once
#include "engine/core/Task.h"
#include "engine/platform/Platform.h"

/// Reports to the analytics service that the game is in use: at the start, and whenever the player returns
class FacebookAnalyticsIntegration : public Component
{
public:
	void				LogEvent(const std::string &inTitle, const std::string &inParameter, const std::string &inValue);	///< The parameter may be empty

private:
	void				OnCreated() override;
	void				OnFirstRun() override;
	void				OnPaused(bool inIsPaused);
	Task				Activate();

	NativeRef			m_Client;											///< Null on a device without this service
};
