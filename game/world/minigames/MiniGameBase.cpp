#include "game/world/minigames/MiniGameBase.h"
#include "engine/sound/AudioSource.h"
#include "engine/widgets/UI.h"
#include "game/core/time/TimeManager.h"

INTERFACE(MiniGameBase);

void MiniGameBase::OnEnabled() { UI::SuggestFocus(m_FirstFocus.Get()); }
void MiniGameBase::PlaySound(const Res<AudioClip> &inClip) { AudioSource::PlayAt(inClip, { }); }

void MiniGameBase::ReportLater(Result inResult, float inSeconds)
{
	m_Report.Stop();
	m_Report.Start(this, Report(inResult, inSeconds));
}

Task MiniGameBase::Report(Result inResult, float inSeconds)
{
	co_await TimeManager::WaitForSecondsWorldCompensated(inSeconds);
	if (inResult == Result::Success) OnSuccess.Raise(GetMoneyReward());
	else OnFailed.Raise();
}
