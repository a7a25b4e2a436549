#pragma once
#include "engine/core/Clock.h"
#include "engine/physics/CharacterController.h"

class Extensions
{
public:
	static Vec3			GetCorrectVelocity(const CharacterController &inController)	{ return inController.GetVelocity() * float(Clock::Scale()); }	///< The velocity per real second
};
