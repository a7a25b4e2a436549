#pragma once
#include "engine/core/Enum.h"

class AugmentationDefs
{
public:
	CLASS_ENUM(Location, Head, Torso, Arm, Leg);
	CLASS_ENUM(AbilityHeadID, SpecialAbilityDuration, SpecialAbilityReuse);
	CLASS_ENUM(AbilityTorsoID, HealChamberSpeed, MaximumHP);
	CLASS_ENUM(AbilityArmID, ParalyzerMultiHit, ParalyzerReuse);
	CLASS_ENUM(AbilityLegID, MovementSpeed, AmmoCount);
};
