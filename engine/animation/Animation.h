#pragma once
#include "engine/animation/AnimationState.h"
#include "engine/core/SceneObject.h"

class ClipMixer;

enum class EQueue : uint8_t { AfterOthers, Now };

/// Plays clips on the object and the nodes below it, in game time. A finished clip is sampled once at its end, then stops and reads
/// time 0; the nodes keep the last pose. All of it works without any node, and before the object was ever active
class Animation final : public Component
{
public:
	FIELD(std::vector<Res<AnimationClip>>, m_Clips);						///< The first is the default one
	FIELD(bool, m_PlaysWhenEnabled, true);									///< The default clip, unless something plays already

						Animation();
						~Animation() override;
	AnimationState *	Find(std::string_view inName);						///< None when there is no such clip. Keep a Ref, not the pointer
	const std::vector<std::unique_ptr<AnimationState>> &GetStates();		///< One per clip, in their order
	AnimationState *	GetDefault();
	AnimationState &	AddClip(const Res<AnimationClip> &inClip, std::string_view inName = { });	///< Under its own name when none is given; in place of one of the same name
	void				RemoveClip(std::string_view inName);

	// ---- A name that no clip has does nothing
	bool				Play(std::string_view inName = { }, EPlay inPlay = EPlay::StopLayer);	///< False when there is no such clip. One that plays already goes on
	void				Stop(std::string_view inName);						///< With its queued copies
	void				Stop();												///< All
	void				CrossFade(std::string_view inName, float inSeconds = 0.3f, EPlay inPlay = EPlay::StopLayer);	///< The others fade out, then stop. One that plays already goes on
	void				TakeOver(std::string_view inName, float inSeconds);	///< All others end at once; the pose follows softly
	void				Blend(std::string_view inName, float inWeight = 1, float inSeconds = 0.3f);	///< Leaves all others as they are. At weight 0 it plays on
	void				Blend(AnimationState &ioState, float inWeight, float inSeconds)	{ Begin(ioState, inWeight, inSeconds); }	///< One of its own states, or a queued copy
	AnimationState *	CrossFadeQueued(std::string_view inName, float inSeconds = 0.3f, EQueue inQueue = EQueue::AfterOthers, EPlay inPlay = EPlay::StopLayer);	///< A copy that discards itself when finished
	AnimationState *	PlayQueued(std::string_view inName, EQueue inQueue = EQueue::AfterOthers, EPlay inPlay = EPlay::StopLayer)	{ return CrossFadeQueued(inName, 0, inQueue, inPlay); }
	bool				IsPlaying() const;
	bool				IsPlaying(std::string_view inName) const;			///< The clip or a queued copy of it
	void				Sample();											///< Poses the nodes now

private:
	void				OnEnabled() override;
	void				OnDisabled() override;
	static void			RunFrame();
	void				Advance(double inSeconds);
	void				Begin(AnimationState &ioState, float inWeight, float inFade);
	void				Start(AnimationState &ioState, float inFade, EPlay inPlay);	///< And ends the others
	AnimationState *	FindDueCopy() const;
	void				StartDueCopies();
	void				DropEndedCopies();
	template <class Call> void ForEach(Call inCall) const;					///< State or queued copy
	template <class Condition> void End(Condition inIsEnded);

	std::vector<std::unique_ptr<AnimationState>> m_States, m_Copies;
	std::unique_ptr<ClipMixer> m_Mixer;										///< None before the first clip
	bool				m_HasTakenClips = false;							///< From its field

	static std::vector<Animation *> sLive;
	static const bool	sIsAdded;
};
