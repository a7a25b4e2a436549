#include "tests/support/WayWatch.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/player/PlayerStatus.h"
#include "game/world/objectives/WayFinder.h"
#include "tools/pilot/Senses.h"

void WayWatch::Update()
{
	static constexpr double cInterval = 0.25, cPatience = 3;				// Seconds of game time
	static constexpr float cChest = 1.2f;
	if (Clock::Now() < m_NextCheck || World::FindFirst<WayFinder>() == nullptr || PlayerStatus::m_Player == nullptr) return;
	m_NextCheck = Clock::Now() + cInterval;

	const Vec3 feet = Senses::GetFeet();
	const std::optional<Vec3> marker = WayFinder::GetMarker(feet), next = WayFinder::GetNext(feet);
	const bool isNew = marker && !IsNear(*marker, m_Marker);
	if (marker) m_Marker = *marker;
	RayHit hit;
	const bool isGood = !marker || !PhysicsWorld::Line(Senses::GetEyes(), *next + cUp * cChest, Physics::LayerMask::AllStaticObjects, hit);
	if (isGood || isNew)
	{
		m_LastGood = Clock::Now();
		m_IsNoted = false;
	}
	else if (Clock::Now() - m_LastGood > cPatience && !m_IsNoted)
	{
		m_IsNoted = true;
		const auto write = [](const Vec3 &inAt) { return TypeOf<Vec3>().Write(&inAt); };
		m_Findings.push_back(Text("from ", write(feet), " the way to the marker at ", write(m_Marker), " leads to ", write(*next), ", behind ", hit.m_Collider->GetObject().GetPath()));
	}
}
