#include "game/services/FacebookAnalyticsIntegration.h"
#include "engine/app/App.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/services/NativeClasses.h"

COMPONENT(FacebookAnalyticsIntegration);

void FacebookAnalyticsIntegration::OnCreated()
{
	m_Client = Platform::FindClass(NativeClasses::cAnalytics);
	App::OnPaused.Add(this, &FacebookAnalyticsIntegration::OnPaused);
}

void FacebookAnalyticsIntegration::OnFirstRun()
{
	if (m_Client == nullptr) return;
	Log::Info(m_Client->Call<std::string>("getVersion"));
	StartTask(this, Activate());
	Log::Info(m_Client->Call<std::string>("getVersion"));
}

void FacebookAnalyticsIntegration::OnPaused(bool inIsPaused)
{
	if (!inIsPaused && m_Client != nullptr) StartTask(this, Activate());
}

Task FacebookAnalyticsIntegration::Activate()
{
	if (!m_Client->Call<bool>("isInitialized"))
	{
		const NativeRef request = m_Client->Call<NativeRef>("initialize");
		while (!request->Call<bool>("isDone")) co_await NextFrame();
		if (!request->Call<bool>("isSuccessful")) co_return;
	}
	m_Client->Invoke("activateApp", { });
}

void FacebookAnalyticsIntegration::LogEvent(const std::string &inTitle, const std::string &inParameter, const std::string &inValue)
{
	if (m_Client == nullptr) return;
	m_Client->Invoke("logEvent", inParameter.empty()? NativeArguments{ inTitle } : NativeArguments{ inTitle, inParameter, inValue });
}
