#include "game/script_layer/DebugGraph.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "game/script_layer/runtime/FlowMaster.h"

// ---- Wiring

FlowStep DebugGraph::EventRelay(const Node &inSource, const FlowStep &inStep)
{
	return [=, this]()
	{
		ResetCount();
		RunEventRelay(inSource, inStep);
	};
}

FlowStep DebugGraph::Relay(const Node &inNode, const FlowStep &inStep)
{
	return FlowStep::Lasting([=, this](const Flow &inEnded) { RunRelay(inNode, inStep, inEnded); });
}

FlowStep DebugGraph::RelayWithEnd(const Node &inNode, const FlowStep &inStep)
{
	return Relay(inNode, inStep).Then(Relay(inNode, { }));
}

FlowStep DebugGraph::DelayRelay(const Node &inNode, float inSeconds)
{
	FlowDelay &delay = NewNode<FlowDelay>();
	m_Delays.push_back({ inNode, &delay });
	return Relay(inNode, FlowStep::Lasting([&delay, inSeconds](const Flow &inEnded) { delay.In(inSeconds, inEnded); }));
}

// ---- Running

void DebugGraph::RunEventRelay(const Node &inSource, const FlowStep &inStep)
{
	if (CheckDebugBreak(inSource, [=, this]() { RunEventRelay(inSource, inStep); })) return;
	inStep.Run();
}

void DebugGraph::RunRelay(const Node &inNode, const FlowStep &inStep, const Flow &inEnded)
{
	if (!CountCall(inNode)) return;
	if (CheckDebugBreak(inNode, [=, this]() { RunRelay(inNode, inStep, inEnded); })) return;
	inStep.Run(inEnded);
}

void DebugGraph::OnFrame()
{
	ResetCount();
	if (m_ContinueExecution) return RunFlow(std::exchange(m_ContinueExecution, { }));

	UpdateEditorValues();
	bool mayPoll = true;
	for (const CountedDelay &delay : m_Delays)
		if (delay.m_Delay->IsRunning() && !CountCall(delay.m_Node)) mayPoll = false;
	if (mayPoll) MissionGraph::OnFrame();
}

void DebugGraph::ResetCount()
{
	if (m_RelayCallCount < MaxRelayCallCount) m_RelayCallCount = 0;
}

bool DebugGraph::CountCall(const Node &inNode)
{
	if (m_RelayCallCount < MaxRelayCallCount)
	{
		++m_RelayCallCount;
		return true;
	}
	Log::Error("Flow: Possible infinite loop detected in Flow ", m_GraphName, ".flow at ", inNode.m_DisplayName,
		".  If this is in error you can change the Maximum Node Recursion in the Preferences Panel and regenerate the script.");
	return false;
}

bool DebugGraph::CheckDebugBreak(const Node &inNode, Flow inContinuation)
{
	if (m_ContinueExecution) return true;
	FlowMaster *const master = FlowMaster::GetMaster();
	if (master == nullptr || !master->HasBreakpoint(inNode.m_ID)) return false;
	if (master->m_CurrentBreakpoint == inNode.m_ID)
	{
		// Clears the breakpoint, so that the graph doesn't halt there again when it continues
		master->m_CurrentBreakpoint.clear();
		return false;
	}

	master->m_CurrentBreakpoint = inNode.m_ID;
	UpdateEditorValues();
	Log::Info("Flow BREAK Node:", inNode.m_DisplayName, " ((Time: ", Clock::Now());
	m_ContinueExecution = std::move(inContinuation);
	return true;
}
