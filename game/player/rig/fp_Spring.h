#pragma once
#include "engine/core/SceneObject.h"
#include "game/core/time/TimedObject.h"

/// A damped spring that drives the place, the turn or the size of an object. Its owner lets it make one step in each physics step, so that
/// stiffness and damping count per fiftieth of a real second, also in slow motion
class fp_Spring
{
public:
	CLASS_ENUM(TransformType, Position, PositionAdditive, Rotation, RotationAdditive, Scale, ScaleAdditive)	///< Additive ones add to what is there: several can share an object

						fp_Spring() = default;
						fp_Spring(SceneObject *inTransform, TransformType inModifier, float inMinVelocity = 1e-7f);
	void				SetTransform(SceneObject *inTransform)				{ m_Transform = inTransform; RefreshTransformType(); }
	void				RefreshTransformType();								///< Rests where the object is now
	void				SetTuning(float inStiffness, float inDamping);		///< On all axes. Damping: the part of the speed that is lost in a step

	void				PhysicsStep();
	void				AddForce(const Vec3 &inForce);						///< Acts at once; the object follows at the next step
	void				ForceVelocityFadeIn(float inSeconds);				///< Of player time, in which forces grow from nothing to their full strength
	void				Stop()												{ m_Velocity = { }; }
	void				Reset()												{ m_Velocity = { }; State = RestState; }
	void				SnapTo(const Vec3 &inState)							{ m_Velocity = { }; State = RestState = inState; }

	TransformType		Modifier = TransformType::Position;
	Vec3				State, RestState;									///< Rotations in degrees
	Vec3				Stiffness{ 0.5f, 0.5f, 0.5f };						///< Part of the way back that the speed gains in a step
	Vec3				Damping{ 0.75f, 0.75f, 0.75f };						///< Part of the speed that a step leaves
	float				MaxVelocity = 10000, MinVelocity = 1e-7f;			///< Slower, it snaps to rest
	Vec3				MaxState{ 10000, 10000, 10000 }, MinState{ -10000, -10000, -10000 };

private:
	void				Move();
	void				Calculate();
	void				Apply();

	Ref<SceneObject>	m_Transform;
	TransformType		m_CurrentTransformType = TransformType::Position;
	Vec3				m_Velocity;											///< Per step
	float				m_VelocityFadeInCap = 1;
	TimedObject			m_VelocityFadeInEndTime = TimedObjectPlayer();
};
