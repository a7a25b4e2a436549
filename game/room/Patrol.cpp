#include "game/room/Patrol.h"
#include "engine/animation/Animation.h"
#include "engine/core/Clock.h"
#include "engine/physics/CharacterController.h"

COMPONENT(Patrol);

Task Patrol::DoRounds()
{
	for (size_t next = 0; !m_Stops.empty(); next = (next + 1) % m_Stops.size())
	{
		GetObject().Get<Animation>()->CrossFade("Walk");
		co_await WalkTo(m_Stops[next]);
		GetObject().Get<Animation>()->CrossFade("Stand");
		co_await Seconds(m_Rest);
	}
}

Task Patrol::WalkTo(Vec3 inPlace)
{
	static constexpr float cIsThere = 0.1f;
	SceneObject &self = GetObject();
	for (;;)
	{
		const Vec3 way = (inPlace - self.GetPosition()) * Vec3{ 1, 0, 1 };
		if (way.GetLength() < cIsThere) break;
		self.SetRotation(RotateTowards(self.GetRotation(), Quat::LookAt(way), m_TurnSpeed * Clock::Delta()));
		self.Get<CharacterController>()->GroundMove(self.GetForward() * m_Speed);
		co_await NextFrame();
	}
}
