#pragma once
#include "game/script_layer/MissionGraph.h"

/// A MissionGraph with aids for debugging: it stops endless chains, halts for a frame at the FlowMaster's breakpoints, and shows its variables there. Only
/// steps that are wrapped in the functions below are counted and can be halted
class DebugGraph : public MissionGraph
{
public:
	/// Limit for the steps between two events or frames. A graph that reaches it stays stopped
	static constexpr int MaxRelayCallCount = 1000;

protected:
	struct Node
	{
		std::string_view m_ID;												///< Name of the node in breakpoints
		std::string_view m_DisplayName;
	};

	explicit			DebugGraph(std::string_view inName)					: m_GraphName(inName) { }

	FlowStep			EventRelay(const Node &inSource, const FlowStep &inStep = { });	///< Wraps a step that directly follows an event
	FlowStep			Relay(const Node &inNode, const FlowStep &inStep);
	/// Wraps a step that takes time, such as a spoken line. Its start and its end are both counted and can be halted
	FlowStep			RelayWithEnd(const Node &inNode, const FlowStep &inStep);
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
	bool				CountCall(const Node &inNode);						///< Returns false when the limit is reached
	bool				CheckDebugBreak(const Node &inNode, Flow inContinuation);	///< Returns true when the graph must halt at this node

	std::string_view	m_GraphName;
	std::vector<CountedDelay> m_Delays;
	int					m_RelayCallCount = 0;
	Flow				m_ContinueExecution;								///< Set while the graph is halted
};
