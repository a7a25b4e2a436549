#include "game/presentation/lighting/LumivaneEffect_Base.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"

ENUM(EFadeStart, FadeIn, FadeOut)

/// Fades a blended light version in and out. It stays enabled when its cycles are done
class LumivaneEffect_Fader final : public LumivaneEffect_Base
{
public:
	using StartWith = EFadeStart;

	FIELD(float, m_FadeInTime, 1);
	FIELD(float, m_FadeOutTime, 1);
	FIELD(float, m_OnWeight, 1);
	FIELD(float, m_OffWeight, 0);
	FIELD(float, m_CyclesCount, 0);											///< 0: endless
	FIELD(float, m_DelayAfterFadeIn, 0);
	FIELD(float, m_DelayAfterFadeOut, 0);
	FIELD(bool, m_FadeIn, true);
	FIELD(bool, m_FadeOut, true);
	FIELD(int, m_LightMapIndex, 0);
	FIELD(EFadeStart, m_StartWith, EFadeStart::FadeIn);

	void				DoOneShot() override;

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				ResetCounters();
	Task				Run(int inID);

	CycleCounter		m_FadeInCounter, m_FadeOutCounter;
};

COMPONENT(LumivaneEffect_Fader, .m_Operations = { OPERATION(LumivaneEffect_Fader, DoOneShot) });

void LumivaneEffect_Fader::ResetCounters()
{
	m_FadeInCounter.Reset(m_CyclesCount);
	m_FadeOutCounter.Reset(m_CyclesCount);
}

void LumivaneEffect_Fader::DoOneShot()
{
	ResetCounters();
	SetEnabled(true);
}

void LumivaneEffect_Fader::OnCreated()
{
	ResetCounters();
	if (!m_FadeIn && !m_FadeOut) Log::Error("[", GetObject().GetName(), "] Everything OFF!");
	LumivaneEffect_Base::OnCreated();
}

void LumivaneEffect_Fader::OnEnabled()
{
	if (m_FadeInCounter.IsAbove(m_CyclesCount) && m_FadeOutCounter.IsAbove(m_CyclesCount)) return SetEnabled(false);
	if (m_StartWith == StartWith::FadeIn? m_FadeIn : m_FadeOut) StartTask(this, Run(++m_TaskID));
}

Task LumivaneEffect_Fader::Run(int inID)
{
	bool fadesIn = m_StartWith == StartWith::FadeIn;
	while (inID == m_TaskID)
	{
		const double start = Clock::Now(), duration = fadesIn? m_FadeInTime : m_FadeOutTime;
		for (float done = 0; done < 1 && inID == m_TaskID; )
		{
			done = duration > 0? Clamp01(float((Clock::Now() - start) / duration)) : 1;
			m_LightMapRegion->SetWeight(m_LightMapIndex, Lerp(m_OffWeight, m_OnWeight, fadesIn? done : 1 - done));
			co_await EndOfFrame();
		}
		co_await Delay(fadesIn? m_DelayAfterFadeIn : m_DelayAfterFadeOut);
		CycleCounter &counter = fadesIn? m_FadeInCounter : m_FadeOutCounter;
		counter.CountDown();
		if (counter.IsDone()) co_return;
		if (m_FadeIn && m_FadeOut) fadesIn = !fadesIn;
	}
}
