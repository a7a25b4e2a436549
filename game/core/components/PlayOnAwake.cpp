#include "engine/sound/AudioSource.h"

/// Starts its sounds at its first run
class PlayOnAwake : public Component
{
	FIELD(std::vector<Ref<AudioSource>>, m_PlayOnAwake);

	void			OnFirstRun() override
	{
		for (const Ref<AudioSource> &source : m_PlayOnAwake)
			if (source && source->m_Clip) source->Play();
	}
};
COMPONENT(PlayOnAwake);
