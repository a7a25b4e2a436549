#pragma once
#include "engine/core/Task.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/presentation/lighting/LightMapRegion.h"

/// Base class of effects that animate the light of a region, in game time, while they are enabled
class LumivaneEffect_Base : public OneShotBehaviour
{
public:
	FIELD(Ref<LightMapRegion>, m_LightMapRegion);

	void				DoOneShot() override								{ SetEnabled(true); }

protected:
	void				OnCreated() override;
	void				OnDisabled() override								{ ++m_TaskID; }
	static Wait			Delay(float inSeconds)								{ return inSeconds > 0? Seconds(inSeconds) : EndOfFrame(); }

	int					m_TaskID = 0;										///< Changing this number ends the running task at its next check
};

/// Counts the cycles of an effect
class CycleCounter
{
public:
	void				Reset(float inCycles)								{ m_Left = inCycles > 0? inCycles : -1; }	///< 0: endless
	void				CountDown()											{ if (m_Left > 0) --m_Left; }
	bool				IsDone() const										{ return m_Left == 0; }
	bool				IsAbove(float inCycles) const						{ return m_Left > inCycles; }

private:
	float				m_Left = -1;
};
