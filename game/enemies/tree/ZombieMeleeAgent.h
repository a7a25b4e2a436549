#pragma once
#include "engine/core/Component.h"
#include "game/enemies/tree/ZombieMeleeTree.h"

/// Calls inDo for each node that has handlers, in the order of their ids
#define FOR_EACH_ZOMBIE_HANDLER(inDo) \
	inDo(StartFollowAction) inDo(TurnAtTargetAction) inDo(AttackAction) inDo(StandUPAction) inDo(ChargeAction) \
	inDo(DoNothingAction) inDo(MoveToPOIAction) inDo(HandlePOIAction) inDo(JumpAction) inDo(ScreamAction) \
	inDo(IsFarDecorator) inDo(IsNearDecorator) inDo(HasGoodRotationDecorator) inDo(CanJumpDecorator) \
	inDo(WantStandUPDecorator) inDo(CanChargeDecorator) inDo(CanAttackDecorator) inDo(CanIdleDecorator)

/// Makes the decisions for a ZombieMeleeTree. Each action and decorator has three handlers, such as InitJumpAction, TickJumpAction and ResetJumpAction
class ZombieMeleeAgent : public Component
{
public:
	using Sender = const ZombieMeleeTree &;
	using PriorityType = TreeLibrary::PriorityType;

	virtual BehaviorResult Tick(Sender inSender, bool inInit) = 0;			///< Called for nodes without a Tick handler of their own
	virtual void		Reset(Sender inSender) = 0;							///< Called for nodes without a Reset handler of their own
	virtual PriorityType SelectTopPriority(Sender inSender, std::span<const PriorityType> inIDs) = 0;

#define DECLARE_HANDLERS(inNode) \
	virtual BehaviorResult Init##inNode(Sender)								{ return BehaviorResult::Success; } \
	virtual BehaviorResult Tick##inNode(Sender inSender)					{ return Tick(inSender, inSender.TickInit()); } \
	virtual void		Reset##inNode(Sender inSender)						{ Reset(inSender); }
	FOR_EACH_ZOMBIE_HANDLER(DECLARE_HANDLERS)
#undef DECLARE_HANDLERS
};
