#include "game/world/range/Patrol.h"
#include "engine/animation/Animation.h"
#include "engine/core/Clock.h"
#include "engine/physics/CharacterController.h"

COMPONENT(Patrol);

void Patrol::OnFirstRun()
{
	GetObject().Need<PathSeeker>().OnFound.Add(this, &Patrol::OnPath);
	SeekNext();
}

void Patrol::SeekNext() { if (!m_Stops.empty()) GetObject().Need<PathSeeker>().Search(GetObject().GetPosition(), m_Stops[m_Next++ % m_Stops.size()]); }

Task Patrol::Follow(std::vector<Vec3> inCorners)
{
	const Ref<Animation> figure = GetObject().GetBelow<Animation>();
	const AnimationState *const walk = figure->Find(m_WalkClip);
	const float speed = walk != nullptr && walk->m_Clip->m_Pace > 0? walk->m_Clip->m_Pace : m_Speed;
	figure->CrossFade(m_WalkClip);
	for (const Vec3 &corner : inCorners) co_await WalkTo(corner, speed);
	figure->CrossFade(m_StandClip);
	co_await Seconds(m_Rest);
	SeekNext();
}

Task Patrol::WalkTo(Vec3 inPlace, float inSpeed)
{
	static constexpr float cIsThere = 0.1f;
	SceneObject &self = GetObject();
	for (;;)
	{
		const Vec3 way = (inPlace - self.GetPosition()) * Vec3{ 1, 0, 1 };
		if (way.GetLength() < cIsThere) break;
		self.SetRotation(RotateTowards(self.GetRotation(), Quat::LookAt(way), m_TurnSpeed * Clock::Delta()));
		self.Need<CharacterController>().GroundMove(self.GetForward() * inSpeed);
		co_await NextFrame();
	}
}
