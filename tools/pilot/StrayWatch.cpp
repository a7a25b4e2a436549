#include "tools/pilot/StrayWatch.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/picture/Room.h"
#include "game/core/Physics.h"
#include "game/perception/IBrain.h"
#include "game/enemies/turrets/TurretBrain.h"

static constexpr double cInterval = 0.5;
// Number of failed checks in a row that make an error. An enemy that drops out of a shaft or climbs out of a pit fails some checks, too
static constexpr int cChecksUntilLost = 6;

static bool IsInWorld(const Vec3 &inFeet)
{
	static constexpr float cDeepestDrop = 40;
	const Vec3 waist = inFeet + cUp * 0.9f;
	RayHit hit;
	if (!std::isfinite(waist.GetLength())) return false;
	if (!PhysicsWorld::Ray(waist, -cUp, cDeepestDrop, Physics::LayerMask::AllCulledObjects, hit)) return false;
	return Room::GetAll().empty() || Room::At(waist) != nullptr;
}

void StrayWatch::Update()
{
	if (Clock::Now() < m_NextCheck) return;
	m_NextCheck = Clock::Now() + cInterval;

	std::vector<Stray> strays;
	for (const IBrain *brain : World::FindAll<IBrain>())
	{
		SceneObject *const body = brain->GetRootTransform();
		if (body == nullptr || brain->GetHP() <= 0 || body->Get<TurretBrain>() != nullptr || IsInWorld(body->GetPosition())) continue;
		const auto known = std::ranges::find(m_Strays, body, [](const Stray &inStray) { return inStray.m_Body.Get(); });
		Stray &stray = strays.emplace_back(known != m_Strays.end()? *known : Stray{ body, body->GetPosition() });
		if (++stray.m_NumChecks != cChecksUntilLost) continue;
		const Vec3 &from = stray.m_FirstPlace, &now = body->GetPosition();
		Log::Error(body->GetPath(), " has left the world at ", from.x, " ", from.y, " ", from.z, " and is now at ", now.x, " ", now.y, " ", now.z);
	}
	m_Strays = std::move(strays);
}
