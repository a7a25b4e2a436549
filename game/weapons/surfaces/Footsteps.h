#pragma once
#include "engine/core/SceneObject.h"
#include "engine/sound/AudioClip.h"

/// The sounds of footsteps in a room. The Room component must be on the same object
class Footsteps final : public Component
{
public:
	using Clips = std::vector<Res<AudioClip>>;

	FIELD(Clips, m_Clips);

	static const Clips &GetAt(const Vec3 &inPlace, const Clips &inElsewhere);
};
