#include "engine/sound/AudioSource.h"

/// Starts its sounds when the scene starts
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
