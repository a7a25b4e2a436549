#pragma once
#include "engine/animation/AnimationState.h"
#include "engine/widgets/UILabel.h"
#include "game/core/time/TimeBaseProfile.h"
#include "game/menus/hud/UISwipedSprite.h"
#include "game/player/controls/ControlNames.h"
#include <functional>

/// Dodging blows by swipes: before each blow the world all but stops and a prompt shows the way. One stands in every level's HUD.
/// It slows time through a profile of its own, so a pause or slow motion goes on as it was
class BossMiniGame : public Component
{
public:
	CLASS_ENUM(AttackPosition, Left, Right, Center)		///< Where the player dodges to

	/// One swing of an attack. Its times are seconds from the start of the clip
	struct AttackMove
	{
		FIELD(AttackPosition, m_Position);
		FIELD(float, m_MoveDuration);					///< When it lands; below 0 it never does
		FIELD(float, m_StopTimeAfter);					///< When time begins to slow down
		FIELD(float, m_StopTimeTransition, 0.4f);		///< Real seconds that this takes
	};

	using CallBackDelegate = std::function<void (const AttackMove &inAttackMove, float inTime)>;
	using CleanUpDelegate = std::function<void (float inTime)>;

	FIELD(Ref<UISwipedSprite>, m_SwipeSprite);			///< Below a UIAnchor
	FIELD(Ref<TimeBaseProfile>, m_TimeProfile);
	FIELD(Ref<UILabel>, m_HintLabel);
	FIELD(std::vector<DeviceTexts>, m_Hints);			///< In the order of AttackPosition
	FIELD(int, m_SuccessCount);							///< Adds up over bouts until it is reset

	/// One bout. inSlowtimeDuration is the real time for each swipe. The success that reaches inSuccessCount ends it and leaves time slowed
	static Task			Start(std::vector<AttackMove> inAttacks, Ref<AnimationState> inState, float inSlowtimeDuration, int inSuccessCount,
							CallBackDelegate inPartialSuccess, CleanUpDelegate inGameCleanUp);
	static void			SlowTime(float inWorld, float inTransition);
	static void			Stop(float inTransition);		///< Hides the prompt and gives time back. Whoever has started or slowed calls it in the end
	static void			ResetSuccessCount()									{ if (M_THIS) M_THIS->m_SuccessCount = 0; }
	static int			GetSuccessCount()									{ return M_THIS? M_THIS->m_SuccessCount : 0; }

	STATIC_FIELD(Ref<BossMiniGame>, M_THIS);

private:
	void				OnCreated() override;
	void				OnEnabled() override								{ M_THIS = this; }
	void				OnDisabled() override;
	void				ShowPrompt(AttackPosition inPosition, int inSuccessCount);
	void				HidePrompt();
	static Task			WaitUnpaused(float inSeconds, bool (*inEndsEarly)() = nullptr);

	bool				m_IsTimeSlowed = false;
};
