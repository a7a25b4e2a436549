#include "game/enemies/boss/BehaviorAttackBase.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Checking.h"
#include "game/core/Physics.h"
#include "game/enemies/boss/BehaviorMoveBase.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"

static constexpr double cLookingInterval = 0.25;

void BehaviorAttackBase::OnCreated()
{
	PriorityBehaviorBase::OnCreated();
	m_MyBrain = GetObject().Get<IBrain>();
	Checking::NullCheck(m_MyBrain, "RuzudoTheBossBrain", this);
}

/// Looks for the player all the time. While the boss heals or calls zombies, his brain doesn't call WantToRun, and the player may hide meanwhile
Task BehaviorAttackBase::KeepLooking()
{
	for (;; co_await Seconds(cLookingInterval)) CheckTarget();
}

bool BehaviorAttackBase::WantToRun()
{
	m_TargetIsCamping = false;
	const fp_FPSPlayer *const player = PlayerStatus::m_Player.Get();
	if (Clock::Now() < m_NextAttemptTime || player == nullptr || !player->IsActive()) return false;
	if (!IsOnValidAttackPoint(player->GetObject())) return false;
	m_TargetIsCamping = !CheckTarget();
	return !m_TargetIsCamping;
}

bool BehaviorAttackBase::IsOnValidAttackPoint(const SceneObject &inPlayer)
{
	const SceneObject *const point = BehaviorMoveBase::GetNearestTransformFrom(GetObject(), m_AttackPoints);
	if (point == nullptr) m_NextAttemptTime = Clock::Now() + m_NextAttempt;	// The next attempt is put off, or the error would be logged four times a second
	return point != nullptr && point->GetForward().Dot(inPlayer.GetPosition() - GetObject().GetPosition()) > 0;
}

/// Returns whether the boss sees the player's head. Only walls hide it. Also notes where the head was seen
bool BehaviorAttackBase::CheckTarget()
{
	const SceneObject *const eyes = m_MyBrain->GetHeadTransform();
	if (eyes == nullptr || !PlayerStatus::m_Player) return false;
	const Vec3 head = PlayerStatus::m_Player->GetHeadTransform()->GetPosition();
	RayHit hit;
	const bool isSeen = !PhysicsWorld::Line(eyes->GetPosition(), head, Physics::LayerMask::SeenWalls, hit);
	if (isSeen || !m_HasSeenTarget) m_LastValidPosition = head;				// Until the boss has seen the player once, he also knows where a hidden player is
	m_HasSeenTarget |= isSeen;
	return isSeen;
}

void BehaviorAttackBase::Run()
{
	PriorityBehaviorBase::Run();
	m_WorkTaskID.Start(this, StartAttackBase());
}

void BehaviorAttackBase::OnFinished(bool inSuccess)
{
	PriorityBehaviorBase::OnFinished(inSuccess);
	m_NextAttemptTime = GetEndOfPause(m_NextAttempt);
}

Task BehaviorAttackBase::StartAttackBase()
{
	m_AimingTaskID.Start(this, Aim());
	co_await StartAttack();
	m_AimingTaskID.Stop();
	OnFinished(true);
}

Task BehaviorAttackBase::Aim()
{
	for (;; co_await Seconds(cLookingInterval)) m_BehaviorScript->LookAt(m_LastValidPosition);
}

Task BehaviorAttackBase::PlayOut(std::string inClip)
{
	co_await Seconds(PlayClip(inClip, EWrapMode::Once) - cClipFade);
	m_BehaviorScript->StopAnim(inClip, cClipFade);
	co_await Seconds(cClipFade);
}
