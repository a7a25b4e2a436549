#pragma once
#include "engine/core/SceneObject.h"

/// While the AudioSource on its object is heard, all sources without a ducker are turned down: speech stays clear over music and fights
class AudioDucker final : public Component
{
public:
	/// Factor for the volume of sources without a ducker, while this source is heard at a third of full volume or more
	FIELD(float, m_OthersVolume, 0.18f);
};
