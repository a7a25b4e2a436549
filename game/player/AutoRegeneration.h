#pragma once
#include "engine/core/Component.h"

/// The bonus that restores the player's health by itself
class AutoRegeneration : public Component
{
public:
	static constexpr const char *KEY_AUTOREGENERATION = "KEY_AUTOREGENERATION";

	FIELD(float, m_HPS, 50);												///< Health restored in a second of game time

	static bool			IsEnabled();										///< True when the bonus was bought. Reads the slot each time
	static void			SetIsEnabled(bool inIsEnabled);						///< Saves it at once

	STATIC_FIELD(Ref<AutoRegeneration>, m_THIS);
	STATIC_FIELD(bool, m_IsEnabled);

private:
	void				OnCreated() override;
	void				OnFrame() override;
	void				OnDestroyed() override;
};
