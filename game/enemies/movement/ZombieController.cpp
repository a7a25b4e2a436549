#include "game/enemies/movement/ZombieController.h"
#include "engine/animation/Animation.h"
#include "engine/core/World.h"
#include "engine/physics/CharacterController.h"
#include "game/core/Physics.h"

COMPONENT(ZombieController);
COMPONENT(CollisionDetector);

void ZombieController::OnCreated()
{
	AIController::OnCreated();
	const Animation *const animation = GetObject().GetBelow<Animation>();
	SceneObject &anchor = animation != nullptr? animation->GetObject() : GetObject();
	AddDetector(anchor, cRight);
	AddDetector(anchor, -cRight);
}

void ZombieController::AddDetector(SceneObject &inAnchor, const Vec3 &inSide)
{
	SceneObject &object = World::Create("CollisionDetector", &inAnchor);
	object.SetActive(false);												// The collider must be a trigger before it exists for physics
	object.SetLocalPose({ (inSide + cUp) * m_CharacterController->m_Radius, Quat::LookAt(-inSide), { 0.2f, 0.2f, 0.2f } });
	object.SetLayer(Physics::Layers::AICollisionDetector);
	object.Add<SphereCollider>().m_IsTrigger = true;

	CollisionDetector &detector = object.Add<CollisionDetector>();
	detector.Controller = this;
	detector.SpeedMultiplier = m_PushSpeed;
	object.SetActive(true);
}

/// It outlives the zombie's death, since a body that only lay dead may get up
void CollisionDetector::OnInside(const Contact &)
{
	if (Controller && Controller->IsActive()) Controller->AddPush(GetObject().GetForward() * (SpeedMultiplier * Clock::Delta()));
}
