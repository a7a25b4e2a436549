#include "tools/pilot/Senses.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSCamera.h"
#include "game/player/rig/fp_FPSPlayer.h"

using Mask = Physics::LayerMask;

static double sSkipped = 0;
static const bool sIsAdded = AddFacility(EMoment::Restart, []() { sSkipped = 0; });

double Senses::Now() { return Clock::SinceStart() - sSkipped; }
void Senses::SkipTime(double inSeconds) { sSkipped += inSeconds; }
fp_FPSPlayer &Senses::GetPlayer() { return *PlayerStatus::m_Player; }
const Vec3 &Senses::GetFeet() { return GetPlayer().GetObject().GetPosition(); }
const Vec3 &Senses::GetEyes() { return GetPlayer().Camera->GetObject().GetPosition(); }
Vec3 Senses::GetGaze() { return GetPlayer().Camera->GetObject().GetForward(); }
float Senses::GetHealth() { return GetPlayer().GetHP() / GetPlayer().GetMaxHP(); }

SceneObject *Senses::FindCover(const Vec3 &inFrom, const Vec3 &inTo, const SceneObject *inTarget)
{
	RayHit hit;
	if (!PhysicsWorld::Line(inFrom, inTo, Mask::ShotsByPlayerHitWalls | Mask::Surfaces, hit)) return nullptr;
	SceneObject &cover = hit.m_Collider->GetObject();
	return inTarget != nullptr && cover.IsBelow(*inTarget)? nullptr : &cover;
}

SceneObject *Senses::FindObstacle(const Vec3 &inDirection, float inLength)
{
	static constexpr uint32_t cUnseenWalls = 1u << Physics::Layers::IgnoreRayCast | 1u << Physics::Layers::TransparentObject;
	static constexpr uint32_t cSolid = Mask::OnlyObjectCollisions | Mask::Enemy | cUnseenWalls;
	RayHit hit;
	for (float height : { 0.5f, 1.3f })
		if (PhysicsWorld::Ray(GetFeet() + cUp * height, inDirection, inLength, cSolid, hit)) return &hit.m_Collider->GetObject();
	return nullptr;
}

bool PilotTimer::RestartIfDue(double inSeconds)
{
	if (IsRunning()) return false;
	Start(inSeconds);
	return true;
}
