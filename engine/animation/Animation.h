#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/core/SceneObject.h"

class Animation;

/// The one playback of a clip on one object. Everything may be written at any time, also before playing
class AnimationState final : public Referable
{
public:
	float				GetNormalizedTime() const							{ return m_Length > 0? m_Time / m_Length : 0; }
	void				SetNormalizedTime(float inPart)						{ m_Time = inPart * m_Length; }

	std::string			m_Name;
	Res<AnimationClip>	m_Clip;
	bool				m_IsEnabled = false;								///< Plays, whatever its weight
	float				m_Weight = 0;
	float				m_Time = 0;											///< Grows on beyond the length in a loop
	float				m_Speed = 1;										///< Also 0 and below
	float				m_Length = 0;
	int					m_Layer = 0;										///< Higher layers take their weight first; the rest is left to lower ones
	EWrapMode			m_WrapMode = EWrapMode::Default;

private:
	friend class Animation;

	float				m_FadeTarget = 0, m_FadeSpeed = 0;
	bool				m_StopsAfterFade = false, m_IsQueuedCopy = false, m_WaitsForOthers = false;
	std::vector<int>	m_Bindings;
};

enum class EPlay : uint8_t { StopLayer, StopAll };							///< Whom a newly played clip ends
enum class EQueue : uint8_t { AfterOthers, Now };

/// Plays clips on the object and the nodes below it, in game time. A finished clip is sampled once at its end, then stops and reads
/// time 0; the nodes keep the last pose
class Animation final : public Component
{
public:
	FIELD(std::vector<Res<AnimationClip>>, m_Clips);						///< The first is the default one
	FIELD(bool, m_PlaysWhenEnabled, true);

	AnimationState *	Find(std::string_view inName);						///< None when there is no such clip. Keep a Ref, not the pointer
	const std::vector<std::unique_ptr<AnimationState>> &GetStates() const	{ return m_States; }
	AnimationState *	GetDefault();
	void				AddClip(const Res<AnimationClip> &inClip, std::string_view inName);	///< In place of one of the same name
	void				RemoveClip(std::string_view inName);

	bool				Play(std::string_view inName = { }, EPlay inPlay = EPlay::StopLayer);	///< False when there is no such clip. One that plays already goes on
	void				Stop(std::string_view inName);
	void				Stop();												///< All
	void				CrossFade(std::string_view inName, float inSeconds = 0.3f, EPlay inPlay = EPlay::StopLayer);
	void				Blend(std::string_view inName, float inWeight = 1, float inSeconds = 0.3f);	///< Leaves all others as they are
	AnimationState *	CrossFadeQueued(std::string_view inName, float inSeconds = 0.3f, EQueue inQueue = EQueue::AfterOthers, EPlay inPlay = EPlay::StopLayer);	///< A copy that discards itself when finished
	AnimationState *	PlayQueued(std::string_view inName, EQueue inQueue = EQueue::AfterOthers, EPlay inPlay = EPlay::StopLayer);
	bool				IsPlaying() const;
	bool				IsPlaying(std::string_view inName) const;			///< The clip or a queued copy of it
	void				Sample();											///< Poses the nodes now

private:
	friend class Animator;
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnDisabled() override;

	std::vector<std::unique_ptr<AnimationState>> m_States;
	std::unique_ptr<struct Binding> m_Binding;
};
