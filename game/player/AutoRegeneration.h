#pragma once

/// The bonus that heals the player by itself
class AutoRegeneration
{
public:
	static constexpr const char *KEY_AUTOREGENERATION = "KEY_AUTOREGENERATION";
};
