#include "game/enemies/spawning/EmitterRespawnerBase.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/enemies/spawning/EmitterBase.h"

INTERFACE(EmitterRespawnerBase);
COMPONENT(ZombieEmitterRespawner);
COMPONENT(ZombieEmitterRespawnerAngleLimited);

void EmitterRespawnerBase::OnCreated() { HideMarker(*this); }

bool EmitterRespawnerBase::CanEmit(const SceneObject &inSourceObject, float &outDist2) const
{
	outDist2 = -1;
	if (Clock::Now() < m_NextAvailableEmit) return false;
	outDist2 = (inSourceObject.GetPosition() - GetObject().GetPosition()).GetLengthSquared();
	return outDist2 >= m_MinimalRamge * m_MinimalRamge;
}

void EmitterRespawnerBase::SpawnObject(SceneObject *inObject, EPose inPose)
{
	if (inObject == nullptr) return Log::Error("SpawnObject() - NULL!");
	inObject->SetPosition(GetObject().GetPosition());
	inObject->SetRotation(GetObject().GetRotation());
	inObject->SetActive(true);
	m_ActiveEmittedObjects.emplace_back(inObject);
	m_NextAvailableEmit = Clock::Now() + m_BlockEmit;
	OnObjectSpawned(*inObject, inPose);
}

const std::vector<Ref<SceneObject>> &EmitterRespawnerBase::GetActiveEmittedObject()
{
	std::erase(m_ActiveEmittedObjects, nullptr);
	return m_ActiveEmittedObjects;
}

void ZombieEmitterRespawner::OnObjectSpawned(SceneObject &ioObject, EPose inPose)
{
	Human *const body = FindHuman(ioObject);
	if (body == nullptr) return;
	if (HumanDefs::IsDeadState(m_StateAfterSpawn)) Log::Error("Unsupported starting State: ", ToName(m_StateAfterSpawn));
	SetUpZombie(*body, inPose == EPose::Prone? HumanDefs::HumanState::Prone : m_StateAfterSpawn);
}

void ZombieEmitterRespawnerAngleLimited::OnCreated()
{
	ZombieEmitterRespawner::OnCreated();
	if (m_Ranges.empty()) Log::Error("Invalid Range Definition! ", GetPath());
}

bool ZombieEmitterRespawnerAngleLimited::CanEmit(const SceneObject &inSourceObject, float &outDist2) const
{
	if (!ZombieEmitterRespawner::CanEmit(inSourceObject, outDist2) || outDist2 <= 0) return false;
	const Vec3 way = inSourceObject.GetPosition() - GetObject().GetPosition();
	float angle = ToRadians(GetAngle(way, cForward));
	if (way.x < 0) angle = 2 * cPi - angle;
	return std::ranges::any_of(m_Ranges, [angle](const Ranges &inRange) { return inRange.m_AngleStart < angle && angle < inRange.m_AngleEnd; });
}
