#include "game/enemies/spawning/ZombieEmitter.h"
#include "engine/core/Log.h"
#include "engine/physics/PhysicsWorld.h"
#include "game/core/Physics.h"
#include "game/enemies/body/Human.h"
#include "game/enemies/brain/ZombieBrain.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSCamera.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/presentation/visibility/SectorGraph.h"
#include "game/weapons/damage/BattleManager.h"

COMPONENT(ZombieEmitter, .m_Operations = { OPERATION(EmitterBase, DoOneShot) });
COMPONENT(WakeUpZombie, .m_Operations = { OPERATION(WakeUpZombie, DoOneShot) });

void ZombieEmitter::OnEnabled()
{
	EmitterBaseCached::OnEnabled();
	if (!IsUsedUp()) BattleManager::RegisterSpawner(*this);					// A used-up spawner would keep the battle going for ever
}

void ZombieEmitter::OnDisabled() { BattleManager::UnregisterSpawner(*this); }

void ZombieEmitter::OnObjectInstantiated(SceneObject &ioObject)
{
	static constexpr float cShieldOfLying = 100;
	if (FindHuman(ioObject) == nullptr || !HumanDefs::IsDeadState(m_StateAfterSpawn)) return;
	if (Destruction *const health = ioObject.GetBelow<Destruction>()) health->SetActualSP(cShieldOfLying);
	if (ZombieBrain *const brain = ioObject.Get<ZombieBrain>()) brain->SetIsDeadBody(true);
}

void ZombieEmitter::OnObjectSpawned(SceneObject &ioObject)
{
	static constexpr float cLift = 0.04f;									// Metres above the floor, so that the capsule doesn't start inside it
	if (IsUsedUp()) SetEnabled(false);
	ioObject.SetPosition(ioObject.GetPosition() + cUp * cLift);

	Human *const body = FindHuman(ioObject);
	if (body == nullptr) return;
	if (HumanDefs::IsDeadState(m_StateAfterSpawn)) JoinSector(ioObject);
	body->BlockJump = m_BlockJumping;
	SetUpZombie(*body, m_StateAfterSpawn);
}

static bool IsInPlayersView(const Vec3 &inPlace)
{
	static constexpr float cFar = 30, cHalfView = 0.7f;						// Metres; a cosine
	if (!PlayerStatus::m_Player) return false;
	const SceneObject &eyes = PlayerStatus::m_Player->Camera->GetObject();
	const Vec3 way = inPlace + cUp * 0.8f - eyes.GetPosition();
	const float distance = way.GetLength();
	if (distance > cFar || way.Dot(eyes.GetForward()) < distance * cHalfView) return false;
	RayHit hit;
	return !PhysicsWorld::Line(eyes.GetPosition(), eyes.GetPosition() + way, Physics::LayerMask::WallsAndDoors, hit);
}

bool ZombieEmitter::IsHeldBack()
{
	if (m_TimeHeldBack < m_LongestWait && !IsUsedUp() && IsInPlayersView(GetObject().GetPosition()))
	{
		m_TimeHeldBack += Clock::Delta();
		return true;
	}
	m_TimeHeldBack = 0;
	return false;
}

void ZombieEmitter::SetSpawnedZombieState(HumanDefs::HumanState inState)
{
	for (const Ref<SceneObject> &zombie : GetEmittedObjects())
	{
		Human *const body = zombie->Get<Human>();
		if (body == nullptr || zombie->Need<AIController>().IsDead) continue;
		if (body->CanTransitTo(inState)) body->SetStateTo(inState, Human::ETransition::Play);
		LeaveSector(*zombie);
	}
}

void ZombieEmitter::JoinSector(const SceneObject &inZombie)
{
	const std::vector<Sector *> sectors = SectorGraph::GetSectorsFor(inZombie.GetPosition());
	Renderer *const renderer = inZombie.GetBelow<SkinnedRenderer>();
	if (sectors.size() != 1 || renderer == nullptr) return;
	sectors.front()->RegisterTemporaryRenderer(renderer);
	m_LyingBodies.push_back({ sectors.front(), renderer });
}

void ZombieEmitter::LeaveSector(const SceneObject &inZombie)
{
	Renderer *const renderer = inZombie.GetBelow<SkinnedRenderer>();
	const auto body = std::ranges::find(m_LyingBodies, renderer, [](const LyingBody &inBody) { return inBody.m_Renderer.Get(); });
	if (renderer == nullptr || body == m_LyingBodies.end()) return;
	if (body->m_Sector) body->m_Sector->UnregisterTemporaryRenderer(renderer);
	renderer->SetEnabled(true);												// The zombie may have been woken while its sector was hidden
	m_LyingBodies.erase(body);
}

void WakeUpZombie::OnCreated()
{
	HideMarker(*this);
	SetEnabled(false);
}

void WakeUpZombie::DoOneShot()
{
	if (!m_TargetEmitter) return Log::Error("Invalid target emitter!");
	m_TargetEmitter->SetSpawnedZombieState(HumanDefs::HumanState::Normal);
}
