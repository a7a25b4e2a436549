#include "game/enemies/boss/BehaviorMoveBase.h"
#include "engine/core/Log.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

COMPONENT(BehaviorMoveToBetterPosition);

static constexpr float cIsThere = 1;										// Metres. A boss who is nearer to his goal than this needn't walk
static constexpr double cLongestWalk = 20;

/// inOwner has the list of objects, and is named in errors. inIsBetter compares two squared distances
template <class Comparer> static SceneObject *FindByDistance(const SceneObject &inOwner, const SceneObject &inFrom,
	const std::vector<Ref<SceneObject>> &inObjects, Comparer inIsBetter)
{
	if (inObjects.empty())
	{
		Log::Error("[Invariant!] ", inOwner.GetPath(), " has no places to choose from");
		return nullptr;
	}

	SceneObject *best = nullptr;
	float bestDistance = 0;
	for (const Ref<SceneObject> &object : inObjects)
	{
		if (!object)
		{
			Log::Error("[", inOwner.GetPath(), "]Object is NULL");
			continue;
		}
		const float distance = (object->GetPosition() - inFrom.GetPosition()).GetLengthSquared();
		if (best != nullptr && !inIsBetter(distance, bestDistance)) continue;
		best = object.Get();
		bestDistance = distance;
	}
	if (best == nullptr) Log::Error("Didn't find valid target: ", inOwner.GetPath());
	return best;
}

SceneObject *BehaviorMoveBase::GetNearestTransformFrom(const SceneObject &inMainObject, const std::vector<Ref<SceneObject>> &inObjects)
{
	return FindByDistance(inMainObject, inMainObject, inObjects, std::less());
}

SceneObject *BehaviorMoveBase::GetNearestTargetFromPlayer() const
{
	return PlayerStatus::m_Player? FindByDistance(GetObject(), PlayerStatus::m_Player->GetObject(), m_MovePositions, std::less()) : nullptr;
}

SceneObject *BehaviorMoveBase::GetFarthestTargetFromPlayer() const
{
	return PlayerStatus::m_Player? FindByDistance(GetObject(), PlayerStatus::m_Player->GetObject(), m_MovePositions, std::greater()) : nullptr;
}

void BehaviorMoveBase::OnCreated()
{
	PriorityBehaviorBase::OnCreated();
	m_NextAttemptTime = Clock::Now() + m_WaitBeforeFirstAttempt;
}

void BehaviorMoveBase::Run()
{
	PriorityBehaviorBase::Run();
	m_WorkTaskID.Start(this, Work());
}

void BehaviorMoveBase::Interrupt()
{
	m_WorkTaskID.Stop();
	StopMove();
	OnFinished(false);
}

void BehaviorMoveBase::OnFinished(bool inSuccess)
{
	PriorityBehaviorBase::OnFinished(inSuccess);
	m_IsMoving = false;
	m_NextAttemptTime = GetEndOfPause(m_NextAttempt);
}

Task BehaviorMoveBase::Work()
{
	co_await StartMove(Ref<SceneObject>(ChooseTarget()));
	if (m_Success) co_await OnArrived();
	co_await NextFrame();													// If this behaviour ended at once, the selector would report a failed start
	OnFinished(m_Success);
}

Task BehaviorMoveBase::StartMove(Ref<SceneObject> inTarget)
{
	const int moveID = ++m_MoveID;
	m_IsMoving = false;
	m_Success = false;
	if (!inTarget) co_return Log::Error("Target is NULL! ", GetPath());

	m_Success = GetDistance(inTarget->GetPosition(), GetObject().GetPosition()) < cIsThere;
	if (m_Success) co_return;

	m_IsMoving = true;
	m_BehaviorScript->SetNewTargetTransform(*inTarget, [self = Ref<BehaviorMoveBase>(this)]() { if (self) self->m_IsMoving = false; });
	const double deadline = Clock::Now() + cLongestWalk;
	while (moveID == m_MoveID && m_IsMoving && Clock::Now() < deadline) co_await NextFrame();
	if (moveID == m_MoveID) m_Success = !std::exchange(m_IsMoving, false);
}

void BehaviorMoveBase::StopMove()
{
	++m_MoveID;
	m_IsMoving = false;
	m_BehaviorScript->StopMove(false);
}
