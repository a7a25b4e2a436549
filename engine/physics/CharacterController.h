#pragma once
#include "engine/physics/Collider.h"
#include <memory>

/// What the controller ran into; each collider once a move
struct ControllerTouch
{
	Ref<Collider>		m_Collider;
	Vec3				m_Point, m_Normal;
	Vec3				m_Direction;										///< Direction of the part of the move that hit: sideways, up or down
};

/// An upright capsule that is moved by sweeps. Its object's origin is at its feet when m_Center says so
class CharacterController final : public Collider
{
public:
						CharacterController();
						~CharacterController() override;

	FIELD(float, m_Radius, 0.4f);
	FIELD(float, m_Height, 1.8f);											///< The wanted height; the capsule grows only as far as there is room
	FIELD(float, m_StepOffset, 0.3f);
	FIELD(float, m_SlopeLimit, 50);

	enum ETouched : uint8_t { Touched_Nothing = 0, Touched_Sides = 1, Touched_Above = 2, Touched_Below = 4 };
	/// Moves, slides along walls, climbs steps and stops at ceilings. Several moves a frame add up. Does nothing while disabled
	int					Move(const Vec3 &inBy);
	/// Moves by a velocity in units a second. Its vertical part is ignored: gravity counts, and the character keeps to the ground on the way down
	int					GroundMove(const Vec3 &inVelocity);
	/// Follows what it stands on. Each move does this first; call it before measuring a move
	void				Ride();
	bool				IsGrounded() const									{ return m_IsGrounded; }	///< Whether the last move ended on ground
	float				GetFittingHeight() const;							///< The capsule's height now: less than m_Height where there is no room
	/// What this frame's moves covered, per second of game time, without the ride on what it stands on
	Vec3				GetVelocity() const;

	static void			CarryAll();											///< Runs once a frame, so that controllers without a move ride, too

private:
	friend class Solver;
	friend class Mover;
	void				OnCreated() override;
	void				OnDestroyed() override;
	int					TellTouches(int inTouched);

	bool				m_IsGrounded = false;
	std::unique_ptr<class Mover> m_Mover;
};
