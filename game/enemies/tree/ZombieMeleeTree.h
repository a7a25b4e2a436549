#pragma once
#include "game/enemies/tree/TreeLibrary.h"
#include <array>
#include <span>

/// The behaviour tree of all zombies. Its shape is the table in the .cpp, and its agent makes every decision.
/// Unlike in most trees, a failing guard skips its branch with Success, and a sequence advances by one child a tick
class ZombieMeleeTree
{
public:
	static constexpr const char *Name = "ZombieMelee.Zombie1Tree";
	static constexpr float Frequency = 10;									///< Ticks a second

	explicit			ZombieMeleeTree(ZombieMeleeAgent &inAgent)			: m_Agent(inAgent) { }

	BehaviorResult		Tick();												///< Starts over when the root has finished
	void				Reset();

	/// The context of the priority selector that was ticked last
	TreeLibrary::ContextType ActiveContext() const							{ return m_ActiveContext; }
	/// The ID of the node whose handler is being called; -1 between calls
	int					ActiveID() const									{ return m_ActiveID; }
	bool				TickInit() const									{ return m_Init; }	///< True when that call begins a run of the node

private:
	static constexpr int cNumNodes = 27;

	struct NodeState
	{
		bool			m_NeedsReset = false;
		bool			m_IsRunning = false;
		uint8_t			m_Child = 0;										///< For a sequence or selector: the child that runs
		uint8_t			m_Completed = 0;									///< For a parallel node: one bit for each child
	};

	BehaviorResult		TickNode(int inNode);
	BehaviorResult		TickDecorator(int inNode);
	BehaviorResult		TickSequence(int inNode);
	BehaviorResult		TickParallel(int inNode);
	BehaviorResult		TickSelector(int inNode);
	void				ResetNode(int inNode);
	BehaviorResult		TickAgent(int inID, bool inInit);
	void				ResetAgent(int inID);

	ZombieMeleeAgent &	m_Agent;
	std::array<NodeState, cNumNodes> m_Nodes;
	TreeLibrary::ContextType m_ActiveContext = TreeLibrary::ContextType::Unknown;
	int					m_ActiveID = -1;
	bool				m_Init = false;
};
