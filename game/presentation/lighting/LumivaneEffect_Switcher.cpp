#include "game/presentation/lighting/LumivaneEffect_Base.h"
#include "engine/core/Log.h"

ENUM(ESwitchStart, SwitchOn, SwitchOff)

/// Switches between two light versions. When its cycles are done it disables itself. DoOneShot starts it again
class LumivaneEffect_Switcher final : public LumivaneEffect_Base
{
public:
	using StartWith = ESwitchStart;

	FIELD(float, m_CyclesCount, 0);											///< 0: endless
	FIELD(float, m_DelayAfterSwitchOn, 0);
	FIELD(float, m_DelayAfterSwitchOff, 0);
	FIELD(bool, m_SwitchOn, true);
	FIELD(bool, m_SwitchOff, true);
	FIELD(int, m_LightMapOffIndex, 0);
	FIELD(int, m_LightMapOnIndex, 1);
	FIELD(ESwitchStart, m_StartWith, ESwitchStart::SwitchOn);

	void				DoOneShot() override;

private:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				ResetCounters();
	bool				IsDone() const;
	Task				Run(int inID);

	CycleCounter		m_SwitchOnCounter, m_SwitchOffCounter;
};

COMPONENT(LumivaneEffect_Switcher, .m_Operations = { OPERATION(LumivaneEffect_Switcher, DoOneShot) });

void LumivaneEffect_Switcher::ResetCounters()
{
	m_SwitchOnCounter.Reset(m_CyclesCount);
	m_SwitchOffCounter.Reset(m_CyclesCount);
}

void LumivaneEffect_Switcher::DoOneShot()
{
	ResetCounters();
	SetEnabled(true);
}

void LumivaneEffect_Switcher::OnCreated()
{
	ResetCounters();
	if (!m_SwitchOn && !m_SwitchOff) Log::Error("[", GetObject().GetName(), "] Everything OFF!");
	if (m_SwitchOn != m_SwitchOff && m_CyclesCount != 1) Log::Error("[", GetObject().GetName(), "] Repeating only switch ", m_SwitchOn? "ON!" : "OFF!");
	LumivaneEffect_Base::OnCreated();
}

void LumivaneEffect_Switcher::OnEnabled()
{
	if (m_SwitchOnCounter.IsAbove(m_CyclesCount) && m_SwitchOffCounter.IsAbove(m_CyclesCount)) return SetEnabled(false);
	if (m_StartWith == StartWith::SwitchOn? m_SwitchOn : m_SwitchOff) StartTask(this, Run(++m_TaskID));
}

bool LumivaneEffect_Switcher::IsDone() const { return (!m_SwitchOn || m_SwitchOnCounter.IsDone()) && (!m_SwitchOff || m_SwitchOffCounter.IsDone()); }

Task LumivaneEffect_Switcher::Run(int inID)
{
	bool switchesOn = m_StartWith == StartWith::SwitchOn;
	do
	{
		m_LightMapRegion->SetVersion(switchesOn? m_LightMapOnIndex : m_LightMapOffIndex);
		co_await Delay(switchesOn? m_DelayAfterSwitchOn : m_DelayAfterSwitchOff);
		if (inID != m_TaskID) co_return;
		(switchesOn? m_SwitchOnCounter : m_SwitchOffCounter).CountDown();
		if (m_SwitchOn && m_SwitchOff) switchesOn = !switchesOn;
	}
	while (!IsDone());
	SetEnabled(false);
}
