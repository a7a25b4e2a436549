#pragma once
#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"

/// In the level that holds it, zombies strike at the player in turn, the more slowly the less health he has. So a crowd doesn't kill a beginner
/// before he has learned to step back. On Hard and Hell, and in all other levels, everybody strikes at once
class AttackTurns final : public Component
{
public:
	FIELD(float, m_Pause, 1);												///< Seconds from one blow to the next while he has all his health
	FIELD(float, m_LongestPause, 6);										///< The same when he has almost none left

	static bool			IsFree();											///< True when a zombie may strike at the player now
	static void			Take();												///< Call it when one does

private:
	void				OnEnabled() override								{ s_Current = this; }
	void				OnDisabled() override								{ if (s_Current == this) s_Current = { }; }

	static inline Ref<AttackTurns> s_Current;
	double				m_NextBlow = 0;
};
