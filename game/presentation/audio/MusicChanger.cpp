#include "engine/picture/Renderer.h"
#include "game/core/components/OneShotBehaviour.h"
#include "game/presentation/audio/MusicManager.h"

/// Sets the music that is played between battles, as soon as DoOneShot is called
class MusicChanger : public OneShotBehaviour
{
public:
	FIELD(AudioManager::MusicType, m_MusicType, AudioManager::MusicType::Ambient);

	void				DoOneShot() override								{ MusicManager::PlayAmbientMusic(m_MusicType); }

private:
	void OnCreated() override
	{
		if (Renderer *const marker = GetObject().Get<Renderer>()) marker->SetEnabled(false);
		SetEnabled(false);
	}
};
COMPONENT(MusicChanger, .m_Operations = { OPERATION(MusicChanger, DoOneShot) });
