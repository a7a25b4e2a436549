#pragma once
#include "engine/core/Enum.h"
#include <memory>

class ZombieMeleeAgent;
class ZombieMeleeTree;

ENUM(BehaviorResult, Running, Success, Failure)

/// The behaviour trees and the names of their nodes. Actions and decorators share one range of numbers
class TreeLibrary
{
public:
	CLASS_ENUM(TreeType, ZombieMelee_Zombie1Tree, Unknown)
	CLASS_ENUM(ContextType, HasDeadBodyNearby, SelectJumping, Unknown)
	CLASS_ENUM(PriorityType, True, False, P_Jump, P_Scream, P_Both, Unknown)
	CLASS_ENUM(ActionType, StartFollow = 1, TurnAtTarget, Attack, StandUP, Charge, DoNothing, MoveToPOI, HandlePOI, Jump, Scream, Unknown)
	CLASS_ENUM(DecoratorType, IsFar = 12, IsNear, HasGoodRotation, CanJump, WantStandUP, CanCharge, CanAttack, CanIdle, Unknown)

	static std::unique_ptr<ZombieMeleeTree> InstantiateTree(TreeType inType, ZombieMeleeAgent &inAgent);	///< Returns null for an unknown type
	static bool			IsAction(int inID)									{ return inID >= int(ActionType::StartFollow) && inID <= int(ActionType::Unknown); }
	static bool			IsDecorator(int inID)								{ return inID >= int(DecoratorType::IsFar) && inID <= int(DecoratorType::Unknown); }
};
