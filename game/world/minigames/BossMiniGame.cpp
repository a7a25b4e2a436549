#include "game/world/minigames/BossMiniGame.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/widgets/UIAnchor.h"
#include "game/core/Checking.h"
#include "game/core/time/TimeManager.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

COMPONENT(BossMiniGame);

static constexpr float cWorldScale = 0.008f, cPlayerScale = 0.5f;
static constexpr float cDodgeTime = 0.7f, cSpeedUpTime = 0.3f;				// Real seconds
static constexpr float cPauseAfterMove = 0.5f, cClipOverlap = 0.3f;			// Seconds of game time
static constexpr float cSlowingMargin = 1.5f;								// The prompt appears after this multiple of the time in which the world slows down
static constexpr float cLowestPrompt = -0.4f, cHighestPrompt = -0.2f;		// Offset of the prompt, as a fraction of the screen's height

static bool IsPlayerDead() { return !PlayerStatus::m_Player || !PlayerStatus::m_Player->IsActive(); }
static bool IsSwipeDone() { return BossMiniGame::M_THIS && BossMiniGame::M_THIS->m_SwipeSprite->IsDone(); }

void BossMiniGame::OnCreated()
{
	Checking::NullCheck(m_SwipeSprite, "m_SwipeSprite", this);
	Checking::NullCheck(m_TimeProfile, "m_TimeProfile", this);
}

void BossMiniGame::OnDisabled()
{
	if (M_THIS != this) return;
	Stop(0);
	M_THIS = nullptr;
}

Task BossMiniGame::Start(std::vector<AttackMove> inAttacks, Ref<AnimationState> inState, float inSlowtimeDuration, int inSuccessCount,
	CallBackDelegate inPartialSuccess, CleanUpDelegate inGameCleanUp)
{
	const double start = Clock::Now();
	for (const AttackMove &move : inAttacks)
	{
		co_await Seconds(std::max(0.0, start + move.m_StopTimeAfter - Clock::Now()));
		if (IsPlayerDead()) break;
		SlowTime(cWorldScale, move.m_StopTimeTransition);
		co_await WaitUnpaused(move.m_StopTimeTransition * cSlowingMargin);

		if (M_THIS) M_THIS->ShowPrompt(move.m_Position, inSuccessCount);
		co_await WaitUnpaused(inSlowtimeDuration, []() { return IsPlayerDead() || IsSwipeDone(); });
		if (!M_THIS) break;
		M_THIS->HidePrompt();
		co_await WaitUnpaused(M_THIS->m_SwipeSprite->m_AnimationDuration);

		if (IsSwipeDone() && !IsPlayerDead())
		{
			if (++M_THIS->m_SuccessCount >= inSuccessCount) co_return inGameCleanUp(1);
			inPartialSuccess(move, 1);
			co_await WaitUnpaused(cDodgeTime);
		}
		Stop(cSpeedUpTime);
		co_await Seconds(cPauseAfterMove);
	}

	const double left = inState && inState->m_IsEnabled? inState->m_Length - inState->m_Time - cClipOverlap : 0;
	if (left > 0) co_await Seconds(left);
	inGameCleanUp(cClipOverlap);
}

/// Waits in real time, without the time in which a menu has stopped the game
Task BossMiniGame::WaitUnpaused(float inSeconds, bool (*inEndsEarly)())
{
	while (inSeconds > 0 && M_THIS && (inEndsEarly == nullptr || !inEndsEarly()))
	{
		co_await NextFrame();
		if (!TimeManager::IsPaused()) inSeconds -= float(Clock::SteadyDelta());
	}
}

void BossMiniGame::SlowTime(float inWorld, float inTransition)
{
	if (!M_THIS || std::exchange(M_THIS->m_IsTimeSlowed, true)) return;
	TimeBaseProfile &profile = *M_THIS->m_TimeProfile;
	profile.m_WorldTimeShift = inWorld;
	profile.m_PlayerTimeShift = cPlayerScale;
	profile.m_TransitionInDuration = inTransition;
	profile.ActivateProfile();
}

void BossMiniGame::Stop(float inTransition)
{
	BossMiniGame *const game = M_THIS.Get();
	if (game == nullptr) return;
	game->HidePrompt();
	if (!std::exchange(game->m_IsTimeSlowed, false) || !game->m_TimeProfile || !game->m_TimeProfile->IsLive()) return;
	game->m_TimeProfile->m_TransitionOutDuration = inTransition;
	game->m_TimeProfile->DeactivateProfile();
}

// ---- The prompt

void BossMiniGame::ShowPrompt(AttackPosition inPosition, int inSuccessCount)
{
	static constexpr float cAngles[] = { 90, -90, 0 };
	const size_t position = size_t(inPosition);
	if (UIAnchor *const anchor = m_SwipeSprite->GetObject().GetAbove<UIAnchor>())
	{
		anchor->m_RelativeOffset.y = Random::Range(cLowestPrompt, cHighestPrompt);
		anchor->GetObject().SetLocalEuler({ 0, 0, cAngles[position] });
		anchor->Place();
	}
	m_SwipeSprite->SetAngleInfoDeg(cAngles[position]);
	m_SwipeSprite->GetObject().SetActive(true);
	m_SwipeSprite->SetEnabled(true);

	if (!m_HintLabel || position >= m_Hints.size()) return;
	m_HintLabel->m_Text = Text(m_Hints[position].Get(ControlNames::GetDeviceInUse()), "\n", m_SuccessCount, " / ", inSuccessCount);
	m_HintLabel->GetObject().SetActive(true);
}

void BossMiniGame::HidePrompt()
{
	if (m_SwipeSprite) m_SwipeSprite->SetEnabled(false);
	if (m_HintLabel) m_HintLabel->GetObject().SetActive(false);
}
