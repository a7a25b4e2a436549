#include "game/presentation/lighting/LumivaneEffect_Strobe.h"
#include "engine/core/Random.h"

INTERFACE(LumivaneEffect_Strobe);
COMPONENT(LumivaneEffect_Switcher_Strobe, .m_Operations = { OPERATION(LumivaneEffect_Switcher_Strobe, DoOneShot) });
COMPONENT(LumivaneEffect_Blending_Strobe, .m_Operations = { OPERATION(LumivaneEffect_Blending_Strobe, DoOneShot) });

static constexpr float cShortestCycle = 0.34f;								// Seconds

Wait LumivaneEffect_Strobe::StayOn()
{
	m_StaysOn = std::max(0.0f, m_OnTime + Random::Range(-m_OnRandomRange, m_OnRandomRange));
	return Seconds(m_StaysOn);
}

Wait LumivaneEffect_Strobe::StayOff() const
{
	return Seconds(std::max(m_OffTime + Random::Range(-m_OffRandomRange, m_OffRandomRange), cShortestCycle - m_StaysOn));
}

Task LumivaneEffect_Switcher_Strobe::Run(int inID, double inEnd)
{
	while (GoesOn(inID, inEnd))
	{
		m_LightMapRegion->SetVersion(m_LightMapOnIndex);
		co_await StayOn();
		if (inID != m_TaskID) co_return;
		m_LightMapRegion->SetVersion(m_LightMapOffIndex);
		co_await StayOff();
	}
	if (inID == m_TaskID) m_LightMapRegion->SetVersion(m_FinishOn? m_LightMapOnIndex : m_LightMapOffIndex);
}

Task LumivaneEffect_Blending_Strobe::Run(int inID, double inEnd)
{
	while (GoesOn(inID, inEnd))
	{
		m_LightMapRegion->SetWeight(m_LightMapIndex, m_OnWeight);
		co_await StayOn();
		m_LightMapRegion->SetWeight(m_LightMapIndex, m_OffWeight);
		co_await StayOff();
	}
	m_LightMapRegion->SetWeight(m_LightMapIndex, m_FinishOn? m_OnWeight : m_OffWeight);
}
