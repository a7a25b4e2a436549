#pragma once
#include "game/script_layer/runtime/FlowNode.h"

// An object that is missing, or isn't what the node needs, is an error in the log, and the node does nothing

class FlowAct_GetFromEmitter
{
public:
	static ObjectList	Get(SceneObject *inEmitter);						///< What it has spawned and still exists, oldest first
	static SceneObject *GetFirst(SceneObject *inEmitter);
};

class FlowAct_GetAnimObject
{
public:
	static SceneObject *Get(SceneObject *inZombie);							///< The object that plays its clips
};

/// Walks a scripted enemy to a mark. A newer move of the same enemy cancels the report of this one
class FlowAct_ScriptMove
{
public:
	static void			Move(FlowGraph &ioGraph, SceneObject *inZombie, const SceneObject &inTarget, const Flow &inFinishedOut = { });
};

/// Removes all that an emitter has spawned, and disables it
class FlowAct_Despawn
{
public:
	static void			Despawn(SceneObject *inEmitter);
};
