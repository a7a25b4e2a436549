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

	BehaviorResult		Tick();												///< It starts over when its root has finished
	void				Reset();

	TreeLibrary::ContextType ActiveContext() const							{ return m_ActiveContext; }	///< Of the priority selector that was ticked last
	int					ActiveID() const									{ return m_ActiveID; }	///< Whose handler is being called; -1 between calls
	bool				TickInit() const									{ return m_Init; }	///< Whether that call begins a run of its node

private:
	static constexpr int cNumNodes = 27;

	struct NodeState
	{
		bool			m_NeedsReset = false;
		bool			m_IsRunning = false;
		uint8_t			m_Child = 0;										///< Of a sequence or selector: the one that runs
		uint8_t			m_Completed = 0;									///< Of a parallel: a bit for each child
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
