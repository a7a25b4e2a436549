#pragma once

/// Colour tags of reward texts
class LootDefs
{
public:
	static constexpr const char *MONEY_COLOR = "[FFFFFF]", *GOLD_COLOR = "[FFCC00]", *WEAPON_COLOR_NORMAL = "[FA4646]";
};
