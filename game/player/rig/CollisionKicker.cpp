#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"

/// Shoves characters that are in the volume beside it
class CollisionKicker : public Component
{
public:
	FIELD(Vec3, m_Force, 0, 0, 1);											///< Metres a second

private:
	void				OnInside(const Contact &inContact) override			{ if (CharacterController *character = As<CharacterController>(inContact.m_Other)) character->GroundMove(m_Force); }
};
COMPONENT(CollisionKicker);

/// Marks what shall move the player
class MovePlayer : public Component { };
COMPONENT(MovePlayer);
