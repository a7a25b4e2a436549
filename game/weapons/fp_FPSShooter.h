#pragma once
#include "engine/core/Component.h"
#include "engine/sound/AudioClip.h"

/// Fires a weapon
class fp_FPSShooter : public Component
{
public:
	FIELD(Res<AudioClip>, SoundFire);
	FIELD(Res<AudioClip>, SoundFireLoop);
	FIELD(Res<AudioClip>, SoundReload);
	FIELD(Res<AudioClip>, SoundReloadIn);
	FIELD(Res<AudioClip>, SoundReloadOut);
};
