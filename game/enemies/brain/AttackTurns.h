#pragma once
#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"

/// On Easy and Medium, zombies that stand around the player strike one after another, the more slowly the less health he has.
/// So a crowd doesn't kill a beginner before he has learned to step back. Who is alone with him never waits
class AttackTurns final : public Component
{
public:
	FIELD(float, m_Pause, 0.6f);											///< Seconds from one zombie's blow to the next one's while he has all his health
	FIELD(float, m_LongestPause, 2);										///< The same when he has almost none left

	static bool			IsFree(SceneObject &inZombie);					///< True when it may strike at the player now. Who asks from nearby is one of the crowd
	static void			Take(SceneObject &inZombie);						///< Call it when a zombie strikes at the player

private:
	void				OnEnabled() override								{ s_Current = this; }
	void				OnDisabled() override								{ if (s_Current == this) s_Current = { }; }

	static inline Ref<AttackTurns> s_Current;
	Ref<SceneObject>	m_LastStriker;
	double				m_NextBlow = 0;
	Ref<SceneObject>	m_Other;												///< Who else has asked last
	double				m_OtherIsNearUntil = 0;
};
