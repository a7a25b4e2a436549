#include "game/services/GoogleReconnector.h"
#include "engine/app/App.h"
#include "engine/core/World.h"
#include "game/services/GoogleGamesBinding.h"

COMPONENT(GoogleReconnector);

void GoogleReconnector::OnCreated() { App::OnPaused.Add(this, &GoogleReconnector::OnPaused); }

void GoogleReconnector::OnPaused(bool inIsPaused)
{
	if (m_WasSignedIn && !inIsPaused && !m_Check.IsRunning()) m_Check.Start(this, Reconnect());
}

Task GoogleReconnector::Reconnect()
{
	static constexpr double cRealSeconds = 5;								// Seconds of real time in which the service may reconnect by itself
	for (const double end = Clock::SinceStart() + cRealSeconds; Clock::SinceStart() < end; ) co_await NextFrame();
	if (!GoogleGamesBinding::GetIsSignedIn()) GoogleGamesBinding::DoSignIn();
}
