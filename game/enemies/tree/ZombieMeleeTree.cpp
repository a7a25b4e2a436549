#include "game/enemies/tree/ZombieMeleeTree.h"
#include "game/enemies/tree/ZombieMeleeAgent.h"

namespace
{
	using Action = TreeLibrary::ActionType;
	using Guard = TreeLibrary::DecoratorType;
	using Context = TreeLibrary::ContextType;
	using Priority = TreeLibrary::PriorityType;
	using enum BehaviorResult;

	enum class EKind : uint8_t { Action, Decorator, Sequence, Parallel, Selector };

	struct Node
	{
		EKind			m_Kind;
		int				m_ID;												///< ID of an action, a decorator or a context
		std::vector<int> m_Children;
		std::vector<Priority> m_Priorities;									///< For a selector: one for each child
	};

	Node Do(Action inAction)												{ return { EKind::Action, int(inAction) }; }
	Node If(Guard inGuard, int inChild)										{ return { EKind::Decorator, int(inGuard), { inChild } }; }
	Node Sequence(std::vector<int> inChildren)								{ return { EKind::Sequence, 0, inChildren }; }
	Node Parallel(std::vector<int> inChildren)								{ return { EKind::Parallel, 0, inChildren }; }
	Node Select(Context inContext, std::vector<int> inChildren, std::vector<Priority> inIDs)
	{
		return { EKind::Selector, int(inContext), inChildren, inIDs };
	}

	constexpr int cRoot = 0;
	const Node cShape[] =
	{
		/*  0 */ Sequence({ 1, 21 }),
		/*  1 */	If(Guard::CanAttack, 2),
		/*  2 */		Sequence({ 3, 5, 12, 14, 16 }),
		/*  3 */			If(Guard::CanCharge, 4),
		/*  4 */				Do(Action::Charge),
		/*  5 */			If(Guard::CanJump, 6),
		/*  6 */				Select(Context::SelectJumping, { 7, 8, 9 }, { Priority::P_Jump, Priority::P_Scream, Priority::P_Both }),
		/*  7 */					Do(Action::Jump),
		/*  8 */					Do(Action::Scream),
		/*  9 */					Sequence({ 10, 11 }),
		/* 10 */						Do(Action::Scream),
		/* 11 */						Do(Action::Jump),
		/* 12 */			If(Guard::WantStandUP, 13),
		/* 13 */				Do(Action::StandUP),
		/* 14 */			If(Guard::IsFar, 15),
		/* 15 */				Do(Action::StartFollow),
		/* 16 */			If(Guard::IsNear, 17),
		/* 17 */				Parallel({ 18, 19 }),
		/* 18 */					Do(Action::TurnAtTarget),
		/* 19 */					If(Guard::HasGoodRotation, 20),
		/* 20 */						Do(Action::Attack),
		/* 21 */	If(Guard::CanIdle, 22),
		/* 22 */		Select(Context::HasDeadBodyNearby, { 23, 26 }, { Priority::True, Priority::False }),
		/* 23 */			Sequence({ 24, 25 }),
		/* 24 */				Do(Action::MoveToPOI),
		/* 25 */				Do(Action::HandlePOI),
		/* 26 */			Do(Action::DoNothing),
	};

	struct Handlers
	{
		BehaviorResult	(ZombieMeleeAgent::*m_Init)(ZombieMeleeAgent::Sender);
		BehaviorResult	(ZombieMeleeAgent::*m_Tick)(ZombieMeleeAgent::Sender);
		void			(ZombieMeleeAgent::*m_Reset)(ZombieMeleeAgent::Sender);
	};

	const Handlers &GetHandlers(int inID)
	{
#define HANDLERS_OF(inNode) { &ZombieMeleeAgent::Init##inNode, &ZombieMeleeAgent::Tick##inNode, &ZombieMeleeAgent::Reset##inNode },
		static constexpr Handlers cAll[] = { FOR_EACH_ZOMBIE_HANDLER(HANDLERS_OF) };
#undef HANDLERS_OF
		static constexpr int cNumActions = int(Action::Unknown) - int(Action::StartFollow);
		return TreeLibrary::IsAction(inID)? cAll[inID - int(Action::StartFollow)] : cAll[cNumActions + inID - int(Guard::IsFar)];
	}
}

std::unique_ptr<ZombieMeleeTree> TreeLibrary::InstantiateTree(TreeType inType, ZombieMeleeAgent &inAgent)
{
	return inType == TreeType::ZombieMelee_Zombie1Tree? std::make_unique<ZombieMeleeTree>(inAgent) : nullptr;
}

BehaviorResult ZombieMeleeTree::Tick()
{
	static_assert(std::size(cShape) == cNumNodes);
	const BehaviorResult result = TickNode(cRoot);
	if (result != Running) Reset();
	return result;
}

void ZombieMeleeTree::Reset()
{
	m_ActiveContext = Context::Unknown;
	ResetNode(cRoot);
}

/// Ticks a node. A node that finishes is reset in the same tick
BehaviorResult ZombieMeleeTree::TickNode(int inNode)
{
	NodeState &state = m_Nodes[inNode];
	state.m_NeedsReset = true;

	BehaviorResult result = Failure;
	switch (cShape[inNode].m_Kind)
	{
	case EKind::Action:		result = TickAgent(cShape[inNode].m_ID, !state.m_IsRunning); break;
	case EKind::Decorator:	result = TickDecorator(inNode); break;
	case EKind::Sequence:	result = TickSequence(inNode); break;
	case EKind::Parallel:	result = TickParallel(inNode); break;
	case EKind::Selector:	result = TickSelector(inNode); break;
	}

	if (result == Running) state.m_IsRunning = true;
	else ResetNode(inNode);
	return result;
}

BehaviorResult ZombieMeleeTree::TickDecorator(int inNode)
{
	const BehaviorResult guard = TickAgent(cShape[inNode].m_ID, !m_Nodes[inNode].m_IsRunning);
	if (guard == Failure) return Success;
	const BehaviorResult child = TickNode(cShape[inNode].m_Children.front());
	return guard == Running? Running : child;
}

BehaviorResult ZombieMeleeTree::TickSequence(int inNode)
{
	const std::vector<int> &children = cShape[inNode].m_Children;
	uint8_t &index = m_Nodes[inNode].m_Child;
	const BehaviorResult result = TickNode(children[index]);
	if (result != Success) return result;
	return ++index < children.size()? Running : Success;
}

BehaviorResult ZombieMeleeTree::TickParallel(int inNode)
{
	const std::vector<int> &children = cShape[inNode].m_Children;
	uint8_t &completed = m_Nodes[inNode].m_Completed;
	BehaviorResult result = Success;
	for (size_t i = 0; i < children.size(); ++i)
	{
		if (completed & 1 << i) continue;
		if (TickNode(children[i]) == Running) result = Running;
		else completed |= 1 << i;
	}
	return result;
}

/// Ticks a selector, whose agent chooses one child for each run
BehaviorResult ZombieMeleeTree::TickSelector(int inNode)
{
	const Node &node = cShape[inNode];
	NodeState &state = m_Nodes[inNode];
	m_ActiveContext = Context(node.m_ID);
	if (!state.m_IsRunning)
	{
		const auto chosen = std::ranges::find(node.m_Priorities, m_Agent.SelectTopPriority(*this, node.m_Priorities));
		if (chosen == node.m_Priorities.end()) return Failure;
		state.m_Child = uint8_t(chosen - node.m_Priorities.begin());
	}
	return TickNode(node.m_Children[state.m_Child]);
}

/// Resets a node and those below it, parents first. The agent is told of each that was ticked since its last reset
void ZombieMeleeTree::ResetNode(int inNode)
{
	if (!std::exchange(m_Nodes[inNode], { }).m_NeedsReset) return;
	const Node &node = cShape[inNode];
	if (node.m_Kind == EKind::Action || node.m_Kind == EKind::Decorator) ResetAgent(node.m_ID);
	for (const int child : node.m_Children) ResetNode(child);
}

BehaviorResult ZombieMeleeTree::TickAgent(int inID, bool inInit)
{
	const Handlers &handlers = GetHandlers(inID);
	m_ActiveID = inID;
	m_Init = inInit;
	const bool isRefused = inInit && (m_Agent.*handlers.m_Init)(*this) == Failure;
	const BehaviorResult result = isRefused? Failure : (m_Agent.*handlers.m_Tick)(*this);
	m_ActiveID = -1;
	return result;
}

void ZombieMeleeTree::ResetAgent(int inID)
{
	m_ActiveID = inID;
	(m_Agent.*GetHandlers(inID).m_Reset)(*this);
	m_ActiveID = -1;
}
