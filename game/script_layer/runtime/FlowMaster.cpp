#include "game/script_layer/runtime/FlowMaster.h"
#include "engine/core/Log.h"
#include "game/script_layer/runtime/FlowGraph.h"

COMPONENT(FlowMaster);

void FlowMaster::OnCreated()
{
	Claim();
	World::OnSceneLoaded.Add(this, &FlowMaster::CheckGraphs);
}

void FlowMaster::Claim()
{
	if (!m_Master || m_UseAsMaster) m_Master = this;
}

void FlowMaster::OnDestroyed()
{
	if (m_Master != this) return;
	m_Master = nullptr;
	for (FlowMaster *other : World::FindAll<FlowMaster>())
		if (other != this && other->IsLive()) other->Claim();
}

void FlowMaster::CheckGraphs(const SceneLoad &inLoad)
{
	for (FlowGraph *graph : World::FindAll<FlowGraph>(EInactive::Include))
	{
		std::string problems;
		for (const std::string &problem : graph->FindProblems()) problems += Text(problems.empty()? "" : "; ", problem);
		if (problems.empty()) continue;
		const std::string file = Resources::FindFile("Scenes/" + inLoad.m_Scene, "xml");
		Log::Error(file.empty()? inLoad.m_Scene : file, ": ", graph->GetPath(), ": ", problems);
	}
}
