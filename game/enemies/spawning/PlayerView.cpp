#include "game/enemies/spawning/PlayerView.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSCamera.h"
#include "game/player/rig/fp_FPSPlayer.h"

bool PlayerView::IsExposed(const Vec3 &inEyes, const Vec3 &inPlace)
{
	// Metres. Several heights are checked, since a crate may hide only the legs, and a beam only the head
	static constexpr float cShoulder = 0.35f, cHeights[] = { 1.9f, 1.2f, 0.5f };
	static constexpr uint32_t cHides = Physics::LayerMask::WallsAndDoors | Physics::LayerMask::Surfaces;
	const Vec3 side = cUp.Cross(inPlace - inEyes).GetNormalized() * cShoulder;
	for (const float height : cHeights)
		for (const float across : { -1, 0, 1 })
		{
			RayHit hit;
			if (!PhysicsWorld::Line(inEyes, inPlace + cUp * height + side * across, cHides, hit)) return true;
		}
	return false;
}

bool PlayerView::Shows(const Vec3 &inPlace)
{
	// cHalfView is the cosine of half the view's angle on the widest screen. The others are in metres
	static constexpr float cFar = 30, cHalfView = 0.6f, cChest = 1.2f;
	if (!PlayerStatus::m_Player) return false;
	const SceneObject &eyes = PlayerStatus::m_Player->Camera->GetObject();
	const Vec3 way = inPlace + cUp * cChest - eyes.GetPosition();
	const bool isAhead = way.GetLength() < cFar && way.GetNormalized().Dot(eyes.GetForward()) > cHalfView;
	return isAhead && IsExposed(eyes.GetPosition(), inPlace);
}

bool PlayerView::IsInLineOfFire(const Vec3 &inPlace)
{
	return PlayerStatus::m_Player && IsExposed(PlayerStatus::m_Player->Camera->GetObject().GetPosition(), inPlace);
}

bool PlayerView::IsNoticed(const Vec3 &inPlace)
{
	static constexpr float cElbow = 4;										// Metres
	if (!PlayerStatus::m_Player) return false;
	return GetDistance(inPlace, PlayerStatus::m_Player->GetObject().GetPosition()) < cElbow || Shows(inPlace);
}
