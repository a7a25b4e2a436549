#include "game/enemies/body/HumanDefs.h"
#include "engine/animation/Animation.h"
#include "engine/core/Random.h"
#include "game/core/Checking.h"

bool HumanDefs::SubState::HasRestrictions() const
{
	return m_ForwardDirection != ForwardDirection::None || m_HitDirection != HitDirection::None || m_Paralyzer || !m_TransitAnimations.empty();
}

bool HumanDefs::SubState::Matches(const SubState &inCurrent) const
{
	if (m_ForwardDirection != ForwardDirection::None && m_ForwardDirection != inCurrent.m_ForwardDirection) return false;
	if (m_HitDirection != HitDirection::None && m_HitDirection != inCurrent.m_HitDirection) return false;
	if (m_Paralyzer && !inCurrent.m_Paralyzer) return false;
	return m_TransitAnimations.empty() || std::ranges::count(m_TransitAnimations, inCurrent.m_LastTransitAnimation) > 0;
}

namespace
{
	/// Finds a body's clips by name and puts them on their layers
	struct ClipBinder
	{
		AnimationState *Bind(const std::string &inName, int inLayer, EWrapMode inWrapMode = EWrapMode::Default) const
		{
			AnimationState *const state = m_Animation.Find(inName);
			if (state == nullptr) Checking::NullCheck(state, Text("Wrong Animation ID [", inName, "]"), &m_Body);
			state->m_Layer = inLayer;
			if (inWrapMode != EWrapMode::Default) state->m_WrapMode = inWrapMode;
			return state;
		}

		/// Returns one of the clips at random. All names are checked, so that a wrong one is found in every run
		AnimationState *Pick(const std::vector<std::string> &inNames, int inLayer, EWrapMode inWrapMode = EWrapMode::Default) const
		{
			if (inNames.empty()) return nullptr;
			for (const std::string &name : inNames) Bind(name, inLayer, inWrapMode);
			return m_Animation.Find(Random::Pick(inNames));
		}

		/// The playback speed per metre a second at which the feet don't slide
		float GetSpeedMul(const AnimationState &inGait, float inWithoutPace) const
		{
			const float pace = inGait.m_Clip->m_Pace * m_Animation.GetObject().GetScale().z;
			return pace > 0? 1 / pace : inWithoutPace;
		}

		Animation &		m_Animation;
		Component &		m_Body;
	};
}

HumanDefs::AnimationStateHolder::AnimationStateHolder(const AnimationGroup &inGroup, Animation &ioAnimation, Component &inBody) :
	m_TurningSpeed(inGroup.m_TurningSpeed),
	m_IdleVelocity2(inGroup.m_IdleVelocity * inGroup.m_IdleVelocity),
	m_AttackBlendingTime(inGroup.m_AttackBlendingTime)
{
	const ClipBinder clips{ ioAnimation, inBody };
	m_AnimationIdle = clips.Pick(inGroup.m_Idle, Layers::Walking, EWrapMode::Loop);
	m_AnimationThreat = clips.Pick(inGroup.m_Threat, Layers::Walking, EWrapMode::Loop);
	m_AnimationWalk = clips.Pick(inGroup.m_WalkForward, Layers::Walking, EWrapMode::Loop);
	m_AnimationRun = clips.Pick(inGroup.m_RunForward, Layers::Walking, EWrapMode::Loop);
	m_AnimationHitArmLeft = clips.Pick(inGroup.m_HitArmLeft, Layers::Shooting);
	m_AnimationHitArmRight = clips.Pick(inGroup.m_HitArmRight, Layers::Shooting);
	m_AnimationTurnLeft = clips.Pick(inGroup.m_TurnLeft, Layers::Turning, EWrapMode::Loop);
	m_AnimationTurnRight = clips.Pick(inGroup.m_TurnRight, Layers::Turning, EWrapMode::Loop);
	m_AnimationScream = clips.Pick(inGroup.m_Scream, Layers::Shooting);

	if (m_AnimationWalk) m_AnimationSlowSpeedMul = clips.GetSpeedMul(*m_AnimationWalk, inGroup.m_AnimationSlowSpeedMul);
	if (m_AnimationRun) m_AnimationFastSpeedMul = clips.GetSpeedMul(*m_AnimationRun, inGroup.m_AnimationFastSpeedMul);
	if (m_AnimationWalk || m_AnimationRun)
	{
		m_MaxSpeedSlow = inGroup.m_MaxSpeedSlow;
		m_MaxSpeedFast = inGroup.m_MaxSpeedFast;
	}
	if (m_AnimationTurnLeft) m_AnimationTurnLeft->m_Speed = inGroup.m_TurningSpeed * inGroup.m_AnimationTurnSpeedMul;
	if (m_AnimationTurnRight) m_AnimationTurnRight->m_Speed = inGroup.m_TurningSpeed * inGroup.m_AnimationTurnSpeedMul;

	for (const AttackClipInfo &attack : inGroup.m_Attack)
		m_AnimationAttack.push_back({ clips.Bind(attack.m_AnimationClip, Layers::Shooting, EWrapMode::Once), attack.m_Attacks });

	for (const JumpClipInfo &jump : inGroup.m_Jump)
	{
		AnimationState *const clip = clips.Bind(jump.m_JumpClip, Layers::Shooting);
		m_AnimationJump.push_back({ clip, jump.m_JumpDistance, jump.m_JumpSpeed, jump.m_LiftsOff, jump.m_Lands, jump.m_Probability, jump.m_StateAfterJump });
	}

	for (const TransitionClipInfo &transition : inGroup.m_Transitions)
	{
		m_Transitions.push_back({ transition.m_TransitTo, { }, transition.m_CrossFadeFrom, transition.m_CrossFadeTo });
		for (const AnimationClipInfo &clip : transition.m_TransitionClips)
			m_Transitions.back().m_TransitionStates.push_back({ clips.Bind(clip.m_AnimationClip, Layers::Transition), &clip.m_SubstateRestriction });
	}
}

const HumanDefs::TransitionStateInfo *HumanDefs::AnimationStateHolder::FindTransition(HumanState inState) const
{
	const auto found = std::ranges::find(m_Transitions, inState, &TransitionStateInfo::m_TransitTo);
	return found != m_Transitions.end()? &*found : nullptr;
}
