#include "game/enemies/movement/AIAgent.h"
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

void AIAgent::OnPhysicsStep()
{
	if (!CanMove || !m_AIController) return;
	m_AIController->RequestedForwardVelocity = CalculateVelocity(GetFeetPosition());
	m_AIController->LookDirection = m_TargetDirection;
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
