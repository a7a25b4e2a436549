#include "game/script_layer/nodes/EnemyNodes.h"
#include "engine/core/Log.h"
#include "game/enemies/boss/BehaviorScript.h"
#include "game/enemies/spawning/EmitterBase.h"
#include "game/script_layer/nodes/ObjectNodes.h"
#include "game/script_layer/runtime/FlowGraph.h"

template <class T> static T *FindOrComplain(SceneObject *inObject, const char *inRole, EReach inReach)
{
	T *found = nullptr;
	if (inObject != nullptr) found = inReach == EReach::AllBelow? inObject->GetBelow<T>() : inObject->Get<T>();
	if (found == nullptr) Log::Error("This isn't valid ", inRole, ": ", inObject != nullptr? inObject->GetName() : "null");
	return found;
}

ObjectList FlowAct_GetFromEmitter::Get(SceneObject *inEmitter)
{
	const EmitterBase *const emitter = FindOrComplain<EmitterBase>(inEmitter, "Emitter", EReach::Object);
	return emitter != nullptr? emitter->GetEmittedObjects() : ObjectList();
}

SceneObject *FlowAct_GetFromEmitter::GetFirst(SceneObject *inEmitter)
{
	const ObjectList spawned = Get(inEmitter);
	return spawned.empty()? nullptr : spawned.front().Get();
}

SceneObject *FlowAct_GetAnimObject::Get(SceneObject *inZombie)
{
	const Animation *const animation = FindOrComplain<Animation>(inZombie, "Zombie", EReach::AllBelow);
	return animation != nullptr? &animation->GetObject() : nullptr;
}

void FlowAct_ScriptMove::Move(FlowGraph &ioGraph, SceneObject *inZombie, const SceneObject &inTarget, const Flow &inFinishedOut)
{
	BehaviorScript *const script = FindOrComplain<BehaviorScript>(inZombie, "Scripted Zombie", EReach::Object);
	if (script == nullptr) return;
	Log::Info("Walk to ", inTarget.GetPath());
	script->SetNewTargetTransform(inTarget, ioGraph.Later(inFinishedOut));
}

void FlowAct_Despawn::Despawn(SceneObject *inEmitter)
{
	EmitterBase *const emitter = FindOrComplain<EmitterBase>(inEmitter, "Emitter", EReach::Object);
	if (emitter == nullptr) return;
	for (const Ref<SceneObject> &spawned : emitter->GetEmittedObjects()) RemoveOutOfSight(*spawned);
	emitter->SetEnabled(false);
}
