#pragma once

/// What the augmentations make of the player. All are factors but ParalyzerMultiHit
struct AugmentationData
{
	void				Update();													///< Brings health and ammunition into play

	float				SpecialAbilityDurationMul = 1;
	float				SpecialAbilityReuseMul = 1;
	float				ParalyzerMultiHit = 0;
	float				ParalyzerReuseMul = 1;
	float				MovementSpeedMul = 1;
	float				CarryMul = 1;
	float				MaximumHPMul = 1;
	float				HealChamberSpeedMul = 1;
};
