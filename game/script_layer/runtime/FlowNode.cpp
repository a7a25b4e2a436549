#include "game/script_layer/runtime/FlowNode.h"
#include "engine/core/Clock.h"
#include "game/script_layer/runtime/FlowGraph.h"
#include <stdexcept>

static constexpr double cTimeTolerance = 1e-7;

FlowNode::FlowNode(FlowGraph &ioGraph, EPhase inPhase) : m_Graph(ioGraph), m_Phase(inPhase) { ioGraph.m_Nodes.push_back(this); }

SceneObject &FlowNode::GetOwner() const { return m_Graph.GetObject(); }

void FlowNode::SetRunning(bool inIsRunning)
{
	m_Graph.m_NumRunning += int(inIsRunning) - int(m_IsRunning);
	m_IsRunning = inIsRunning;
	m_FirstFrame = Clock::Frame();
}

double FlowNode::GetDelta() const { return Clock::Frame() != m_FirstFrame? Clock::ExactDelta() : 0; }

void FlowNode::Finish(Flow &ioThen)
{
	SetRunning(false);
	RunFlow(std::exchange(ioThen, { }));
}

SceneObject &NeedTarget(const Ref<SceneObject> &inTarget)
{
	if (!inTarget) throw std::runtime_error("Flow: a node's target is missing");
	return *inTarget;
}

void FlowDelay::In(float inDuration, Flow inAfterDelay)
{
	m_TimeLeft = inDuration;
	m_AfterDelay = std::move(inAfterDelay);
	SetRunning(inDuration >= 0);
}

void FlowDelay::Update()
{
	m_TimeLeft -= GetDelta();
	if (m_TimeLeft <= cTimeTolerance) Finish(m_AfterDelay);
}

void FlowForEachFrame::In(const ObjectList &inList, Action inAction, Flow inDone)
{
	m_List = inList;
	m_Next = 0;
	m_Action = std::move(inAction);
	m_Done = std::move(inDone);
	SetRunning(true);
	Update();
}

void FlowForEachFrame::Update()
{
	if (m_Next < m_List.size()) m_Action(Ref<SceneObject>(m_List[m_Next++]));
	else Finish(m_Done);
}

bool FlowForEach::Next(const ObjectList &inList, Ref<SceneObject> &outObject)
{
	if (m_Next == 0) m_List = inList;
	if (m_Next == m_List.size())
	{
		outObject = nullptr;
		Reset();
		return false;
	}
	outObject = m_List[m_Next++];
	return true;
}
