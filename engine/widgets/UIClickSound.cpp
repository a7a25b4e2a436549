#include "engine/widgets/UIClickSound.h"
#include "engine/sound/AudioSource.h"

COMPONENT(UIClickSound);

void UIClickSound::OnClicked() { AudioSource::PlayAt(m_Clip, { }); }
