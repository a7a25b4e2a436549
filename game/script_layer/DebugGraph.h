#pragma once
#include "game/script_layer/MissionGraph.h"

/// A mission step with debugging aids: it stops a runaway chain, halts for a frame at the FlowMaster's breakpoints, and shows it its variables.
/// Only the steps that are wrapped in the functions below are counted and can be halted
class DebugGraph : public MissionGraph
{
public:
	static constexpr int MaxRelayCallCount = 1000;							///< Between two events or frames. A graph that reaches it stays stopped

protected:
	struct Node
	{
		std::string_view m_ID;												///< What a breakpoint names
		std::string_view m_DisplayName;
	};

	explicit			DebugGraph(std::string_view inName)					: m_GraphName(inName) { }

	FlowStep			EventRelay(const Node &inSource, const FlowStep &inStep = { });	///< For what directly follows an event
	FlowStep			Relay(const Node &inNode, const FlowStep &inStep);
	FlowStep			RelayWithEnd(const Node &inNode, const FlowStep &inStep);	///< For lines and toggles, whose end is a relay, too
	FlowStep			DelayRelay(const Node &inNode, float inSeconds);
	virtual void		UpdateEditorValues()								{ }

private:
	struct CountedDelay
	{
		Node			m_Node;
		const FlowDelay *m_Delay;
	};

	void				OnFrame() override;
	void				RunEventRelay(const Node &inSource, const FlowStep &inStep);
	void				RunRelay(const Node &inNode, const FlowStep &inStep, const Flow &inEnded);
	void				ResetCount();
	bool				CountCall(const Node &inNode);						///< False when the limit is reached
	bool				CheckDebugBreak(const Node &inNode, Flow inContinuation);	///< True when the relay must stop

	std::string_view	m_GraphName;
	std::vector<CountedDelay> m_Delays;
	int					m_RelayCallCount = 0;
	Flow				m_ContinueExecution;								///< Set while the graph is halted
};
