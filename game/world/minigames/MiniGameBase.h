#pragma once
#include "engine/sound/AudioClip.h"
#include "game/world/minigames/IMiniGame.h"

/// Base of the minigame screens. All their durations are real seconds
class MiniGameBase : public Component, public IMiniGame
{
public:
	CLASS_ENUM(MiniGameType, Hacking, KeyPad)

	FIELD(Res<AudioClip>, m_ButtonSound);
	FIELD(Res<AudioClip>, m_SuccesSound);

	void				DisEnable()											{ OnClosed.Raise(); }
};
