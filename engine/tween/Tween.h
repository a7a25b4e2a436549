#pragma once
#include "engine/core/SceneObject.h"
#include "engine/core/Task.h"
#include <functional>

ENUM(EEase, Linear, InQuad, OutQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InSine, OutSine, InOutSine, InCirc, OutCirc, InOutCirc, InBack, OutBack, InOutBack, InBounce, OutBounce, InOutBounce)
ENUM(ELoop, Restart, Yoyo, YoyoInverse)										///< There and back: the same curve run backwards, or the curve applied afresh
ENUM(ETime, Game, Real)

float Ease(EEase inEase, float inPart);										///< 0 to 1 gives 0 to 1, with more in between where the curve swings over

struct TweenOptions
{
	EEase				m_Ease = EEase::InOutQuad;
	float				m_Delay = 0;										///< The start value is read when it has run out
	int					m_NumLoops = 1;										///< One-way passes; -1 for ever
	ELoop				m_Loop = ELoop::Restart;
	ETime				m_Time = ETime::Game;
	bool				m_IsBy = false;										///< The value is an amount to change by, not a target
};

/// Weak handle to a running tween: harmless when it has finished. It can be awaited: co_await MoveTo(...)
class Tween
{
public:
	bool				IsRunning() const;
	void				Stop();												///< Leaves the value where it is
	void				OnEnd(std::function<void ()> inFunction);			///< After the last pass; not when stopped
	operator			Wait() const;

	struct State;
	Ref<State>			m_State;
};

// The target's end is the tween's end. Durations of 0 act at the next step of the tweens
Tween	MoveTo(SceneObject &ioObject, const Vec3 &inLocalPosition, float inSeconds, const TweenOptions &inOptions = { });
Tween	MoveInWorld(SceneObject &ioObject, const Vec3 &inPosition, float inSeconds, const TweenOptions &inOptions = { });
Tween	MoveAlong(SceneObject &ioObject, std::vector<Vec3> inPoints, float inSeconds, const TweenOptions &inOptions = { });	///< A smooth curve through points in the world
Tween	TurnTo(SceneObject &ioObject, const Vec3 &inLocalEuler, float inSeconds, const TweenOptions &inOptions = { });
Tween	ScaleTo(SceneObject &ioObject, const Vec3 &inLocalScale, float inSeconds, const TweenOptions &inOptions = { });
Tween	FieldTo(Component &ioComponent, std::string_view inField, const Color &inTarget, float inSeconds, const TweenOptions &inOptions = { });	///< A number, vector or colour
/// Anything else: inSet gets the eased part of the way, 0 to 1; it ends with the owner
Tween	RunTween(Component &inOwner, std::function<void (float)> inSet, float inSeconds, const TweenOptions &inOptions = { });
void	StopAllTweens();
