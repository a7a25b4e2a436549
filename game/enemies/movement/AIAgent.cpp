#include "game/enemies/movement/AIAgent.h"
#include "engine/core/Clock.h"
#include "engine/core/SceneObject.h"
#include "game/enemies/movement/AIController.h"

INTERFACE(AIAgent);

void AIAgent::OnCreated() { m_AIController = GetObject().Get<AIController>(); }

Vec3 AIAgent::GetFeetPosition() const { return GetObject().GetPosition(); }

void AIAgent::SetTargetVector(const Vec3 &inTarget)
{
	m_TargetVector = inTarget;
	m_TargetReached = false;
}

void AIAgent::HoldBack(float inSeconds) { m_HeldBackUntil = Clock::Now() + inSeconds; }

void AIAgent::Detour(const Vec3 &inDirection, float inSeconds)
{
	m_DetourDirection = inDirection;
	m_DetourUntil = Clock::Now() + inSeconds;
}

/// A body that is wider than the paths allow for can get stuck at a railing. It then steps aside, alternately to the left and to the right
void AIAgent::StepAsideIfStuck(const Vec3 &inVelocity)
{
	// cLeastSpeed is in metres a second, cHeadway in metres, the others in seconds
	static constexpr float cLeastSpeed = 0.5f, cHeadway = 0.05f, cStuckAfter = 2, cStepTime = 0.8f;
	if (inVelocity.GetLength() < cLeastSpeed || GetDistance(GetFeetPosition(), m_StuckAt) > cHeadway)
	{
		m_StuckAt = GetFeetPosition();
		m_StuckFor = 0;
		return;
	}
	m_StuckFor += float(Clock::PhysicsStep());
	if (m_StuckFor < cStuckAfter) return;
	m_StuckFor = 0;
	m_StepSide = -m_StepSide;
	Detour(GetObject().GetRight() * m_StepSide, cStepTime);
}

void AIAgent::OnPhysicsStep()
{
	static constexpr float cHeldBackSpeed = 0.45f, cDetourSpeed = 1.5f;
	if (!CanMove || !m_AIController) return;

	Vec3 velocity = CalculateVelocity(GetFeetPosition());
	Vec3 look = m_TargetDirection;
	StepAsideIfStuck(velocity);
	if (Clock::Now() < m_DetourUntil)
	{
		const Vec3 forward = GetObject().GetForward();
		velocity = forward * std::min(m_MaxSpeed, cDetourSpeed) * std::max(forward.Dot(m_DetourDirection), m_MinMoveScale);
		look = m_DetourDirection;
	}
	else if (Clock::Now() < m_HeldBackUntil) velocity = velocity.GetClamped(cHeldBackSpeed);

	m_AIController->RequestedForwardVelocity = velocity;
	m_AIController->LookDirection = look;
}

Vec3 AIAgent::CalculateTargetPoint(const Vec3 &inPosition, Vec3 inFrom, Vec3 inTo) const
{
	inFrom.y = inTo.y = inPosition.y;
	const Vec3 leg = inTo - inFrom;
	const float length = leg.GetLength();
	if (length == 0) return inFrom;

	const float nearest = Clamp01((inPosition - inFrom).Dot(leg) / (length * length));
	const float offPath = GetDistance(inFrom + leg * nearest, inPosition);
	const float ahead = std::max(m_ForwardLook - offPath, 0.0f);
	return inFrom + leg * Clamp01(nearest + ahead / length);
}
