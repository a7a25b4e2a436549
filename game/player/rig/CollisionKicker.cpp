#include "engine/physics/CharacterController.h"
#include "engine/physics/PhysicsWorld.h"

/// Pushes characters that are inside the collider on the same object
class CollisionKicker : public Component
{
public:
	FIELD(Vec3, m_Force, 0, 0, 1);											///< Metres a second

private:
	void				OnInside(const Contact &inContact) override
	{
		if (CharacterController *character = As<CharacterController>(inContact.m_Other)) character->GroundMove(m_Force);
	}
};
COMPONENT(CollisionKicker);

/// A mark for objects that can move the player. It has no effect
class MovePlayer : public Component { };
COMPONENT(MovePlayer);
