#include "game/script_layer/nodes/MotionNodes.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/script_layer/nodes/FlowUtilityBehavior.h"
#include "game/script_layer/runtime/FlowGraph.h"

// ---- Named tweens

void FlowAct_ToggleTween::TurnOn(const Players &inTarget, std::string_view inTweenID, const Options &inOptions)
{
	Switch(ESwitch::TurnOn, inTarget, inTweenID, inOptions);
}

void FlowAct_ToggleTween::TurnOff(const Players &inTarget, std::string_view inTweenID, const Options &inOptions)
{
	Switch(ESwitch::TurnOff, inTarget, inTweenID, inOptions);
	RunFlow(inOptions.m_OffOut);
}

void FlowAct_ToggleTween::Toggle(const Players &inTarget, std::string_view inTweenID, const Options &inOptions)
{
	Switch(ESwitch::Toggle, inTarget, inTweenID, inOptions);
}

void FlowAct_ToggleTween::PlayTogether(const Ref<TweenPlayer> &inPlayer, std::string_view inTweenID, Flow inStarted, Flow inFinished)
{
	const auto numMoving = std::make_shared<int>(inPlayer? std::ranges::count(inPlayer->m_Tweens, inTweenID, &NamedTween::m_Name) : 0);
	TurnOn({ inPlayer }, inTweenID, {
		.m_OnOut = [started = std::make_shared<Flow>(std::move(inStarted))]() { RunFlow(std::exchange(*started, { })); },
		.m_Finished = [numMoving, inFinished]() { if (--*numMoving == 0) RunFlow(inFinished); } });
}

void FlowAct_ToggleTween::Switch(ESwitch inSwitch, const Players &inTarget, std::string_view inTweenID, const Options &inOptions)
{
	for (const Ref<TweenPlayer> &player : inTarget)
	{
		if (!player)
		{
			Log::Error(GetOwner().GetName(), " has some invalid Tweens!");
			continue;
		}
		for (NamedTween &tween : player->m_Tweens)
		{
			if (tween.m_Name != inTweenID) continue;
			const bool shallPlay = inSwitch == ESwitch::Toggle? !tween.m_Tween.IsRunning() : inSwitch == ESwitch::TurnOn;
			if (shallPlay)
			{
				Play(tween, inOptions);
				continue;
			}
			tween.m_Tween.Pause();
			ReportAfter(Seconds(tween.m_Delay), inOptions.m_OffOut);
		}
	}
}

void FlowAct_ToggleTween::Play(NamedTween &ioTween, const Options &inOptions)
{
	if (inOptions.m_Reset) ioTween.m_Tween.Rewind();
	else ReportAfter(Seconds(ioTween.m_Delay), inOptions.m_OnOut);
	ioTween.m_Tween.Play();
	ReportAfter(ioTween.m_Tween, inOptions.m_Finished);
}

std::string FlowAct_ToggleTween::FindProblem(const Ref<TweenPlayer> &inPlayer, std::string_view inTweenID)
{
	if (!inPlayer || std::ranges::count(inPlayer->m_Tweens, inTweenID, &NamedTween::m_Name) > 0) return { };
	return Text(inPlayer->GetPath(), " has no tween \"", inTweenID, "\"");
}

static Task WaitAndReport(Wait inWait, Flow inFlow)
{
	co_await inWait;
	inFlow();
}

void FlowAct_ToggleTween::ReportAfter(Wait inWait, const Flow &inFlow)
{
	if (inFlow) StartTask(FlowUtilityBehavior::Get(), WaitAndReport(inWait, m_Graph.Later(inFlow)));
}

// ---- Moves

void FlowAct_TweenMove::StartTween(SceneObject &ioTarget, const std::vector<Vec3> &inPath, float inDuration, const TweenOptions &inOptions,
	const Flow &inFinishedOut)
{
	m_Tweener.Stop();
	if (inPath.empty()) return;
	m_Tweener = inPath.size() == 1? MoveInWorld(ioTarget, inPath[0], inDuration, inOptions) : MoveAlong(ioTarget, inPath, inDuration, inOptions);
	if (inFinishedOut) m_Tweener.OnLoop(&m_Graph, inFinishedOut);
}

void FlowAct_TweenMove::StopTween(const Flow &inCanceledOut)
{
	m_Tweener.Stop();
	RunFlow(inCanceledOut);
}

void FlowMoveToLocation::In(const ObjectList &inTarget, const Vec3 &inLocation, SceneObject *inSource, float inTotalTime, Flow inFinished)
{
	m_Movers.clear();
	for (const Ref<SceneObject> &target : inTarget)
		if (target) m_Movers.push_back({ target, target->GetPosition() });
	m_Location = inLocation;
	m_Source = inSource;
	m_Time = 0;
	m_TotalTime = inTotalTime;
	m_Finished = std::move(inFinished);
	SetRunning(inTotalTime > 0);
	if (!IsRunning()) Place(1);
}

void FlowMoveToLocation::Update()
{
	m_Time += float(GetDelta());
	Place(m_Time / m_TotalTime);
	if (m_Time >= m_TotalTime) Finish(m_Finished);
}

void FlowMoveToLocation::Place(float inPart)
{
	const Vec3 end = m_Source? m_Source->GetPosition() + m_Location : m_Location;
	for (const Mover &mover : m_Movers)
		if (mover.m_Object) mover.m_Object->SetPosition(Lerp(mover.m_Start, end, inPart));
}

// ---- Clips

void FlowPlayAnimation::In(const ObjectList &inTarget, const std::string &inClip, const Options &inOptions, Flow inFinished)
{
	m_Watched = nullptr;
	for (const Ref<SceneObject> &target : inTarget)
	{
		Animation *const animation = target? target->Get<Animation>() : nullptr;
		AnimationState *const state = animation != nullptr? animation->Find(inClip) : nullptr;
		if (state == nullptr) continue;
		state->m_Speed = inOptions.m_Speed != 0? inOptions.m_Speed : 1;
		state->m_WrapMode = inOptions.m_WrapMode;
		if (inOptions.m_Speed < 0) state->m_Time = state->m_Length;
		if (inOptions.m_Layer >= 1) state->m_Layer = inOptions.m_Layer;
		if (inOptions.m_FadeLength > 0) animation->CrossFade(inClip, inOptions.m_FadeLength, inOptions.m_Play);
		else animation->Play(inClip, inOptions.m_Play);
		m_Watched = state;
	}
	m_LeadTime = inOptions.m_LeadTime;
	m_Finished = std::move(inFinished);
	SetRunning(bool(m_Watched));
}

void FlowPlayAnimation::Update()
{
	const bool hasStopped = !m_Watched || !m_Watched->m_IsEnabled;
	if (hasStopped || (m_LeadTime > 0 && m_Watched->m_Time >= m_Watched->m_Length - m_LeadTime)) Finish(m_Finished);
}

void FlowPlayAnimation::Stop(const ObjectList &inTarget, const std::string &inClip)
{
	for (const Ref<SceneObject> &target : inTarget)
	{
		Animation *const animation = target? target->Get<Animation>() : nullptr;
		if (animation == nullptr) continue;
		if (inClip.empty()) animation->Stop();
		else animation->Stop(inClip);
	}
}

std::string FlowPlayAnimation::FindProblem(const Ref<SceneObject> &inTarget, const std::string &inClip)
{
	if (!inTarget) return { };
	Animation *const animation = inTarget->Get<Animation>();
	if (animation != nullptr && animation->Find(inClip) != nullptr) return { };
	return Text(inTarget->GetPath(), " has no clip \"", inClip, "\"");
}
