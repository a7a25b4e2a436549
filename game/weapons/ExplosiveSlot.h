#pragma once

/// The bonus that lets the player carry an explosive
class ExplosiveSlot
{
public:
	static constexpr const char *KEY_EXPLOSIVESLOT = "KEY_EXPLOSIVESLOT";
};
