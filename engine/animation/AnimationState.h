#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/core/Component.h"

struct ClipTracks;

enum class EPlay : uint8_t { StopLayer, StopAll };							///< Whom a newly played clip ends

/// The one playback of a clip on one object. Everything may be written at any time, also before playing
class AnimationState final : public Referable
{
public:
	float				GetNormalizedTime() const							{ return m_Length > 0? float(m_Time / m_Length) : 0; }
	void				SetNormalizedTime(float inPart)						{ m_Time = double(inPart) * m_Length; }
	bool				IsFadingTo(float inWeight) const					{ return !m_StopsAfterFade && std::abs(m_FadeTarget - inWeight) < 0.01f; }	///< Or has got there

	std::string			m_Name;
	Res<AnimationClip>	m_Clip;
	bool				m_IsEnabled = false;								///< Plays, whatever its weight
	float				m_Weight = 0;
	double				m_Time = 0;											///< Grows on beyond the length in a loop
	float				m_Speed = 1;										///< Also 0, which still plays, and below. Started backwards at time 0, it begins at its end
	float				m_Length = 0;
	int					m_Layer = 0;										///< Higher layers take their weight first; the rest is left to lower ones
	EWrapMode			m_WrapMode = EWrapMode::Default;

private:
	friend class Animation;

	EWrapMode			GetWrapMode() const;								///< Never the default
	float				GetClipTime() const;								///< Between 0 and the length
	void				Begin();											///< One that plays already goes on
	void				Stop();
	void				Fade(float inWeight, float inSeconds);
	void				FadeOut(float inSeconds);							///< Then it stops
	void				Advance(double inSeconds, Component &inOwner);
	void				AdvanceFade(double inSeconds);
	void				GatherCalls(double inFrom, double inTo, Component &inOwner) const;

	float				m_FadeTarget = 0, m_FadeSpeed = 0;
	bool				m_StopsAfterFade = false;
	bool				m_IsEnding = false;									///< Sampled once more, then it stops
	bool				m_IsCopy = false;									///< Queued: gone when it has ended
	bool				m_IsWaiting = false;								///< For the others to end
	EPlay				m_Play = EPlay::StopLayer;							///< Of a copy: whom it waits for, and ends when it starts
	float				m_FadeIn = 0;
	std::shared_ptr<const ClipTracks> m_Tracks;
};

/// Calls that clips have passed in this frame, to whoever takes them
void					SendClipCalls();
