#pragma once
#include "engine/physics/CharacterController.h"
#include "game/player/rig/fp_Component.h"

/// Moves the player's body: by what he wants, by what pushes him, and by gravity. Speeds are metres per sixtieth of a second of his time
class fp_FPSController : public fp_Component
{
public:
	FIELD(float, MotorAcceleration, 0.5f);
	FIELD(float, MotorDamping, 0.1f);
	FIELD(float, MotorJumpForce, 0.25f);
	FIELD(float, MotorAirSpeed, 0.7f);										///< Part of the acceleration that is left off the ground
	FIELD(float, MotorSlopeSpeedUp, 1);										///< 1: as slopes have it by themselves
	FIELD(float, MotorSlopeSpeedDown, 1);
	FIELD(float, PhysicsForceDamping, 0.05f);
	FIELD(float, PhysicsPushForce, 5);										///< For bodies that he walks into; heavy ones move less
	FIELD(float, PhysicsGravityModifier, 0.2f);
	FIELD(float, PhysicsWallBounce, 0);

	void				AddForce(const Vec3 &inForce)						{ m_ExternalForce += inForce; }	///< A speed that dies away: explosions, blows, quakes
	bool				Jump();												///< False off the ground
	void				MoveForwardBack(float inMod)						{ m_MoveForwardBack = inMod; }
	void				MoveLeftRight(float inMod)							{ m_MoveLeftRight = -inMod; }	///< Right is positive here, left in the field
	void				SetPosition(const Vec3 &inPosition)					{ GetObject().SetPosition(inPosition); }
	void				Stop();

	Vec3				Velocity() const;									///< Metres a real second
	bool				isGrounded() const									{ return m_Controller->IsGrounded(); }
	float				radius() const										{ return m_Controller->m_Radius; }
	float				FallImpact() const									{ return m_FallImpact; }		///< Speed of the landing in its frame, else 0
	bool				Compact() const										{ return m_Compact; }
	void				SetCompact(bool inIsCompact)						{ m_Compact = inIsCompact; }	///< Crouches

	float				m_MoveLeftRight = 0, m_MoveForwardBack = 0;			///< For one frame; then they are cleared

private:
	void				OnCreated() override;
	void				OnFrame() override;
	void				OnControllerTouched(const ControllerTouch &inTouch) override;
	void				UpdateMoves();
	void				UpdateForces();										///< Lets them die away
	void				UpdateFall();
	void				FixedMove();
	float				GetSlopeMultiplier() const;
	void				AbsorbHorisontalForce(const Vec3 &inImpact);		///< What a wall has stopped leaves both speeds
	void				AbsorbUpForce(float inImpact);

	Ref<CharacterController> m_Controller;
	Vec3				m_MotorThrottle, m_ExternalForce;					///< In the world's space
	float				m_MoveFactor = 1;
	float				m_FallSpeed = 0, m_LastFallSpeed = 0, m_HighestFallSpeed = 0, m_FallImpact = 0;
	bool				m_WasGroundedLastFrame = true;
	bool				m_Compact = false;
	float				m_NormalHeight = 0, m_CompactHeight = 0;
	Vec3				m_NormalCenter, m_CompactCenter;
};
