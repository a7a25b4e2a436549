#pragma once
#include "engine/core/Component.h"

/// The bonus that heals the player by itself
class AutoRegeneration : public Component
{
public:
	static constexpr const char *KEY_AUTOREGENERATION = "KEY_AUTOREGENERATION";

	FIELD(float, m_HPS, 50);												///< In a second of game time

	static bool			IsEnabled();										///< Bought: reads the slot each time
	static void			SetIsEnabled(bool inIsEnabled);						///< Saved at once

	STATIC_FIELD(Ref<AutoRegeneration>, m_THIS);
	STATIC_FIELD(bool, m_IsEnabled);

private:
	void				OnCreated() override;
	void				OnFrame() override;
	void				OnDestroyed() override;
};
