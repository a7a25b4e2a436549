#include "game/menus/hud/TimeUpdater.h"
#include "game/core/Common.h"

COMPONENT(TimeUpdater);

static constexpr float cRoomForCounter = 120;								// Pixels from the middle to the clock and to the score, while they share a row
static constexpr float cPingScale = 1.1f;

static void ShowUnlessEmpty(UILabel &ioLabel, const std::string &inText)
{
	ioLabel.SetEnabled(!inText.empty());
	ioLabel.m_Text = inText;
}

void TimeUpdater::OnCreated()
{
	m_TimeGroup.m_Object = m_TimerLabels.at(0)->GetObject().GetParent();
	m_ScoreGroup.m_Object = m_Score->GetObject().GetParent();
	m_ComboGroup.m_Object = m_Combo->GetObject().GetParent();
	m_BelowClock = m_ScoreGroup.m_Object->GetParent()->GetLocalPosition();
	m_THIS = this;
	ShowTime(false);
	ShowScore("");
	ShowCombo("");
	ShowZombieCounter(false);
}

void TimeUpdater::SetViewMode(ViewMode inViewMode)
{
	if (!m_THIS) return;
	const bool isApart = inViewMode == ViewMode::BioHazard;
	const float apart = isApart? cRoomForCounter : 0.0f;
	SceneObject &time = *m_THIS->m_TimeGroup.m_Object, &score = *m_THIS->m_ScoreGroup.m_Object;
	time.SetLocalPosition({ -apart, 0, 0 });
	score.SetLocalPosition({ apart, 0, 0 });
	// In bio-hazard, clock and score share a row, since the number of infected takes the row below
	score.GetParent()->SetLocalPosition(isApart? time.GetParent()->GetLocalPosition() : m_THIS->m_BelowClock);
}

// ---- Texts

void TimeUpdater::ShowTime(bool inEnabled)
{
	if (!m_THIS) return;
	for (const Ref<UILabel> &label : m_THIS->m_TimerLabels) label->SetEnabled(inEnabled);
}

void TimeUpdater::SetTime(float inTime, std::string_view inPrefix)
{
	if (!m_THIS) return;
	const std::string clock = Common::ConvertTime(inTime);
	for (size_t i = 0; i < std::min(clock.size(), m_THIS->m_TimerLabels.size()); ++i) m_THIS->m_TimerLabels[i]->m_Text = Text(inPrefix, clock[i]);
}

void TimeUpdater::ShowScore(const std::string &inScore)
{
	if (m_THIS) ShowUnlessEmpty(*m_THIS->m_Score, inScore);
}

void TimeUpdater::ShowCombo(const std::string &inCombo)
{
	if (m_THIS) ShowUnlessEmpty(*m_THIS->m_Combo, inCombo);
}

void TimeUpdater::ShowZombieCounter(bool inEnabled)
{
	if (m_THIS) m_THIS->m_ZombieCounter->SetEnabled(inEnabled);
}

void TimeUpdater::SetZombieCounter(int inAct, int inMax)
{
	if (m_THIS) m_THIS->m_ZombieCounter->m_Text = Text("Infected ", inAct, "/", inMax);
}

// ---- Motion

void TimeUpdater::Group::Ping(float inDuration)
{
	m_Ping.Stop();
	m_Object->SetLocalScale({ 1, 1, 1 });
	m_Ping = ScaleTo(*m_Object, { cPingScale, cPingScale, cPingScale }, inDuration / 2, { .m_NumLoops = 2, .m_Loop = ELoop::YoyoInverse });
}

void TimeUpdater::PingTime(float inDuration)
{
	if (m_THIS) m_THIS->m_TimeGroup.Ping(inDuration);
}

void TimeUpdater::PingScore(float inDuration)
{
	if (m_THIS) m_THIS->m_ScoreGroup.Ping(inDuration);
}

void TimeUpdater::PingCombo(float inDuration)
{
	if (m_THIS) m_THIS->m_ComboGroup.Ping(inDuration);
}

void TimeUpdater::FlashCombo(float inOneFlashDuration)
{
	if (!m_THIS) return;
	StopFlashCombo();
	const TweenOptions forEver{ .m_NumLoops = -1, .m_Loop = ELoop::YoyoInverse };
	m_THIS->m_ComboFlashTweener = FieldTo(*m_THIS->m_Combo, "m_Color", Color{ 1, 1, 1, 0.5f }, inOneFlashDuration / 4, forEver);
}

void TimeUpdater::StopFlashCombo()
{
	if (!m_THIS) return;
	m_THIS->m_ComboFlashTweener.Stop();
	m_THIS->m_Combo->m_Color = Color();
}
