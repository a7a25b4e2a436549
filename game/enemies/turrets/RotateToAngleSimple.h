#pragma once
#include "engine/core/SceneObject.h"

/// A joint of a turret. It turns smoothly about one axis towards a target, or back to its first pose
class RotateToAngleSimple : public Component
{
public:
	CLASS_ENUM(Axis, X, Y, Z)

	FIELD(Axis, m_Axis, Axis::Y);
	FIELD(float, m_SpeedMul, 2);				///< Rate per second at which the remaining turn shrinks
	FIELD(Ref<SceneObject>, m_Target);			///< When the target is destroyed, the joint stays as it is
	FIELD(Vec3, m_TargetOffset, 0, 1.2f, 0);

	void				StartTargeting(SceneObject &inTarget, const Vec3 &inOffset);
	void				StopTargeting();

private:
	void				OnCreated() override								{ m_OriginalRotation = GetObject().GetLocalRotation(); }
	void				OnFrame() override;
	Quat				GetRotationToTarget() const;
	void				EaseTo(const Quat &inLocalRotation);

	Quat				m_OriginalRotation;
	bool				m_IsReturning = false;
};
