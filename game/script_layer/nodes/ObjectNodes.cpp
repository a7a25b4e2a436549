#include "game/script_layer/nodes/ObjectNodes.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/particles/ParticleSystem.h"
#include "engine/picture/Renderer.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/player/PlayerStatus.h"
#include "game/player/rig/fp_FPSPlayer.h"
#include "game/presentation/visibility/Portal.h"

static bool GetNewState(ESwitch inSwitch, bool inIsOn) { return inSwitch == ESwitch::Toggle? !inIsOn : inSwitch == ESwitch::TurnOn; }

/// Logs a missing target and returns false. The flow goes on, since the player may have destroyed the target or picked it up
static bool IsPresent(const auto &inTarget, const char *inKind)
{
	if (!inTarget) Log::Error("Flow: ", inKind, " is missing");
	return bool(inTarget);
}

void RemoveOutOfSight(SceneObject &ioObject)
{
	constexpr float cHeight = 1000, cDelay = 0.5f;
	ioObject.SetPosition(ioObject.GetPosition() + cUp * cHeight);
	World::Destroy(ioObject, cDelay);
}

void FlowAct_ToggleObject::Switch(ESwitch inSwitch, const ObjectList &inTarget)
{
	for (const Ref<SceneObject> &target : inTarget)
		if (IsPresent(target, "an object to switch")) target->SetActive(GetNewState(inSwitch, target->IsActive()));
}

static const Ref<SceneObject> *FindNearestToPlayer(const ObjectList &inList)
{
	if (inList.size() == 1) return &inList[0];
	if (inList.empty() || !PlayerStatus::m_Player) return nullptr;
	const Vec3 player = PlayerStatus::m_Player->GetObject().GetPosition();
	auto getDistance = [&](const Ref<SceneObject> &inObject) { return inObject? GetDistance(inObject->GetPosition(), player) : INFINITY; };
	return &*std::ranges::min_element(inList, { }, getDistance);
}

void FlowAct_ToggleObjectNearestPlayer::TurnOn(const ObjectList &inTarget)
{
	const Ref<SceneObject> *const nearest = FindNearestToPlayer(inTarget);
	for (const Ref<SceneObject> &target : inTarget)
		if (IsPresent(target, "an object to switch")) target->SetActive(&target == nearest);
}

void FlowAct_ToggleRenderer::Switch(ESwitch inSwitch, const std::vector<Ref<Renderer>> &inTarget, EWhat inWhat)
{
	for (const Ref<Renderer> &renderer : inTarget)
	{
		if (!renderer) continue;
		if (inWhat == EWhat::WholeObject) FlowAct_ToggleObject::Switch(inSwitch, { &renderer->GetObject() });
		else renderer->SetEnabled(GetNewState(inSwitch, renderer->IsEnabled()));
	}
}

void FlowAct_ToggleRenderer::Hide(const Ref<SceneObject> &inObject)
{
	if (Renderer *const renderer = inObject? inObject->Get<Renderer>() : nullptr) renderer->SetEnabled(false);
}

void FlowAct_TogglePortal::Switch(ESwitch inSwitch, const std::vector<Ref<Portal>> &inTarget, const SceneObject &inOwner)
{
	for (const Ref<Portal> &portal : inTarget)
	{
		if (!portal) Log::Error(inOwner.GetName(), " has some invalid Portals!");
		else if (GetNewState(inSwitch, portal->InOpened())) portal->Open();
		else portal->Close();
	}
}

void FlowAct_DoOneShot::DoOneShot(std::vector<Ref<OneShotBehaviour>> inTargets)
{
	for (const Ref<OneShotBehaviour> &target : inTargets)
		if (IsPresent(target, "a one-shot component")) target->DoOneShot();
}

static void ForEachSystem(const ObjectList &inTarget, FlowAct_ParticlesAll::ELiving inLiving, void (ParticleSystem::*inAction)(bool))
{
	constexpr bool cAllBelow = false;
	for (const Ref<SceneObject> &target : inTarget)
	{
		if (!target) continue;
		for (ParticleSystem *system : target->GetAllBelow<ParticleSystem>())
		{
			if (inLiving == FlowAct_ParticlesAll::ELiving::Clear) system->Clear(cAllBelow);
			(system->*inAction)(cAllBelow);
		}
	}
}

void FlowAct_ParticlesAll::StartEmitting(const ObjectList &inTarget, ELiving inLiving) { ForEachSystem(inTarget, inLiving, &ParticleSystem::Play); }
void FlowAct_ParticlesAll::StopEmitting(const ObjectList &inTarget, ELiving inLiving) { ForEachSystem(inTarget, inLiving, &ParticleSystem::Stop); }

SceneObject *FlowAct_SpawnTemplate::In(const Res<Template> &inTemplate, SceneObject *inSpawnPoint, const Options &inOptions, Flow inFinishedSpawning)
{
	if (!inTemplate || inSpawnPoint == nullptr)
	{
		Log::Error("Flow: ", GetOwner().GetPath(), " can't spawn without a template and a spawn point");
		return nullptr;
	}
	const Pose &point = inSpawnPoint->GetPose();
	SceneObject &copy = inOptions.m_Space == ESpace::Local?
		World::Copy(*inTemplate, point * inOptions.m_LocalOffset, point.m_Rotation, inSpawnPoint) :
		World::Copy(*inTemplate, point.m_Position + inOptions.m_LocalOffset);
	if (!inOptions.m_SpawnedName.empty()) copy.SetName(inOptions.m_SpawnedName);
	m_FinishedSpawning = std::move(inFinishedSpawning);
	SetRunning(true);
	return &copy;
}

void FlowSetPosition::In(const ObjectList &inTarget, Vec3 inPosition)
{
	for (const Ref<SceneObject> &target : inTarget)
		if (target) target->SetPosition(inPosition);
}

void FlowSetPosition::AsOffset(const ObjectList &inTarget, const Vec3 &inOffset)
{
	for (const Ref<SceneObject> &target : inTarget)
		if (target) target->SetPosition(target->GetPosition() + inOffset);
}

void FlowSetRotation::In(const ObjectList &inTarget, const Degrees &inDegrees, ESpace inSpace)
{
	for (const Ref<SceneObject> &target : inTarget)
	{
		if (!target) continue;
		const Vec3 old = inSpace == ESpace::Local? target->GetLocalEuler() : target->GetRotation().GetEuler();
		const Quat rotation = Quat::FromEuler({ inDegrees.m_X.value_or(old.x), inDegrees.m_Y.value_or(old.y), inDegrees.m_Z.value_or(old.z) });
		if (inSpace == ESpace::Local) target->SetLocalRotation(rotation);
		else target->SetRotation(rotation);
	}
}

void FlowSetRotation::AsOffset(const ObjectList &inTarget, const Vec3 &inDegrees, ESpace inSpace)
{
	const Quat turn = Quat::FromEuler(inDegrees);
	for (const Ref<SceneObject> &target : inTarget)
	{
		if (!target) continue;
		if (inSpace == ESpace::Local) target->SetLocalRotation(target->GetLocalRotation() * turn);
		else target->SetRotation(turn * target->GetRotation());
	}
}

void FlowAssignMaterialColor::In(const ObjectList &inTarget, const Color &inColor, int inMaterialIndex)
{
	for (const Ref<SceneObject> &target : inTarget)
	{
		Renderer *const renderer = target? target->Get<Renderer>() : nullptr;
		if (renderer == nullptr || size_t(inMaterialIndex) >= renderer->m_Materials.size())
			return Log::Error("Flow: ", target? target->GetPath() : "a missing object", " has no material ", inMaterialIndex, " to colour");
		renderer->GetOwnMaterial(inMaterialIndex).SetColor(Material::cColor, inColor);
	}
}
